// The commands that concern the program itself: the ribbon category "Úvod".
#pragma once

class CMainFrame;

void addProgramCommands(CMainFrame &frame);
