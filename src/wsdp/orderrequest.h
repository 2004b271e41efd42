// The request that makes the office produce a report of a subject.
#pragma once

#include "wsdp/request.h"
#include "wsdp/subject.h"

// Without the case number and purpose, which a free account adds at the end.
WsdpRequest orderRequest(const WsdpSubject &subject);
