// Protects a Word document in all the ways that people do.
#pragma once

#include "documents/package/package.h"

inline void protect(Package &package)
{
    pugi::xml_node settings = package.editXml("word/settings.xml");
    pugi::xml_node protection = settings.prepend_child("w:documentProtection");
    protection.append_attribute("w:edit") = "readOnly";
    protection.append_attribute("w:enforcement") = "1";
    settings.prepend_child("w:writeProtection").append_attribute("w:recommended") = "1";
    package.write("docProps/custom.xml",
                  R"(<Properties xmlns="http://schemas.openxmlformats.org/officeDocument/2006/custom-properties"
                     xmlns:vt="http://schemas.openxmlformats.org/officeDocument/2006/docPropsVTypes"><property
                     fmtid="{D5CDD505-2E9C-101B-9397-08002B2CF9AE}" pid="2" name="_MarkAsFinal"><vt:bool>true</vt:bool>
                     </property></Properties>)",
                  "application/vnd.openxmlformats-officedocument.custom-properties+xml");
    package.relate({}, "custom-properties", "docProps/custom.xml");
}
