// The windows of the cadastre's web services: login, searches, orders, the list of reports, and the office's pages.
#pragma once

class Shell;

void installWsdp(Shell &shell);
