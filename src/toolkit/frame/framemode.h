// What the main window is used for at the moment, and which ribbon categories go with it.
#pragma once

class Ribbon;

enum class FrameMode {
    Starting = 0,    // or ending
    NoValuation = 2, // none is open
    Valuation = 3,
};

// What the open valuation asks for.
struct ValuationNeeds {
    bool developerProject = false;
    bool comparison = false; // of buildings or of land
    bool income = false;     // from buildings or from land
    bool solar = false;
    bool monitoring = false;
};

void showCategories(Ribbon &ribbon, FrameMode mode, const ValuationNeeds &needs = {});
