// The rows in which forms show a person or a company, with the button that fills them from the company register.
#pragma once

#include "toolkit/forms/fieldref.h"

class Form;
struct Objednatel;
struct ZP_Znalec;

// The ids of the controls. A form with a second person gives that one others.
struct NameIds {
    int titulPredJmenem = 1500, jmeno = 1227, prijmeni = 1228, titulZaJmenem = 1501;
};
struct PersonIds {
    int ICO = 1011, DIC = 1231, spolecnost = 1226;
    NameIds name = {};
    int nazevUlice = 1026, typCisloDomovni = 1053, cisloDomovni = 1147;
    int cisloOrientacni = 1198, cisloOrientacniPismeno = 1199;
    int nazevCastiObce = 1065, nazevMestskehoObvodu = 1395, nazevObce = 1042, psc = 1229, nazevStatu = 1189;
    int telefon = 1985, email = 1986;
    int search = 1062, mail = 1346;
};

// Company, name, address and contacts. The record and its flag, which an answer of the register sets, outlive the form.
void addClientRows(Form &form, const PersonIds &ids, Objednatel &client, bool &changed);
// The same without the numbers that the register knows a company by.
void addValuerRows(Form &form, Objednatel &valuer);
// The first without company and contacts.
void addExpertRows(Form &form, ZP_Znalec &expert, bool &changed);

// A name with its titles, in one row.
struct NameFields {
    FieldRef titulPredJmenem, jmeno, prijmeni, titulZaJmenem;
};
void addNameRow(Form &form, const NameIds &ids, const NameFields &name);
