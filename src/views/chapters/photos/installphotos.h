// The chapters that are made of files: photographs, sources with their attachments, the zoning plan and the protocols.
#pragma once

class Shell;

void installPhotosAndSources(Shell &shell);
