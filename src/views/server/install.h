// What leaves the house and what arrives: finished valuations, updates, samples and crash reports.
#pragma once

class Shell;

void installServer(Shell &shell);
