// People, legal relations, deeds and notices as the cadastral office's XML files describe them. Each function reads
// one element into a new record. The territory is that of the sheet.
#pragma once

#include "cadastre/relation.h"

void readEntitledPerson(XmlNode oprav_subjekt, KN_OsobaBase &person);
void readExtractOwner(XmlNode SUBJEKT, quint32 territory, KN_Vlastnik &owner);
// The one whose properties an overview lists.
void readOverviewOwner(XmlNode OPRAV_SUBJEKT, KN_OsobaBase &person);

void readRelation(XmlNode JPV, quint32 territory, KN_JPV &relation);
void readProceeding(XmlNode SEZNAM_RIZENI, quint32 territory, KN_Upozorneni_Rizeni &proceeding);
void readAcquisition(XmlNode E_NABYVACI_TITUL, KN_Nabyvaci &title);
