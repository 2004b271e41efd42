// Tells from a report's file what it is about.
#pragma once

#include "wsdp/subject.h"

// The subject that was ordered, as far as the content bears it out and with what that adds to it. A sheet, an overview
// and prices are recognised without an order too. Of the kind Other when the program can't read it.
WsdpSubject subjectOfContent(const QByteArray &content, const WsdpSubject &ordered);
