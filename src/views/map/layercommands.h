// The commands of the ribbon that say what the map shows.
#pragma once

class CommandHandlers;

// They work on g_MapState and post MapChanged. The program's commands open the price data for who has none loaded.
void addLayerCommands(CommandHandlers &commands, const CommandHandlers &program);
