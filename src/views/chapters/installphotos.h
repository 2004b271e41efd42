// The chapters that are made of files: photographs, sources with their attachments, and the zoning plan.
#pragma once

class Shell;

void installPhotosAndSources(Shell &shell);
