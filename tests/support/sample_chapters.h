// What the appraiser of the sample valuations has entered into the chapters and the analyses of the open one.
#pragma once

namespace sample {

// Sources with one attachment, locality, an access route over a neighbour's land, zoning plan, noise, risks and reasons.
void describeHouseChapters();
// Sources, locality, risks and reasons.
void describeFlatsChapters();
void describeFarmChapters();
// Three offers and a recorded sale of houses, two offers of gardens and two of leases.
void compareHouse();
// Sales of arable land, and the prices of farmland that follow from them.
void compareFarmland();

} // namespace sample
