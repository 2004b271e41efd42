// What becomes of bought files once they lie in the KN folder.
#pragma once

struct WsdpPurchased;

// Offers sheets, overviews and deeds to the open valuation, if there is one. The deed stores learn of new deeds anyway.
void takeBoughtFiles(const WsdpPurchased &bought);
