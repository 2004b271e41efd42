// The chapters on the place of the valued properties: locality, noise and access routes.
#pragma once

class Shell;

void installPlaces(Shell &shell);
