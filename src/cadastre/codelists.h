// The code lists of the cadastral office. Their groups: of right types and protections as the office numbers them, of
// person kinds a PersonKind.
#pragma once

#include "cadastre/registers/buildingtypes.h"

enum class PersonKind : quint32 { BSM = 1, OFO, OPO }; // married couple, natural person, legal person

extern const CodeList DRUPOZ_Table; // land kinds
extern const CodeList ZPVYPA_Table; // land uses
extern const CodeList ZPVYBU_Table; // building uses
extern const CodeList TYPJED_Table; // unit types
extern const CodeList ZPVYJE_Table; // unit uses
extern const CodeList ZPOCHR_Table; // protections
extern const CodeList UCEL_Table;   // purposes of building rights
extern const CodeList ZDPAZE_Table; // sources of parcels of the simplified register
extern const CodeList TYPRAV_Table; // types of legal relations
extern const CodeList CHAROS_Table; // kinds of persons; the short name is a couple's abbreviation
