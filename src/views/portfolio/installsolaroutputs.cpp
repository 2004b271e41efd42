#include "views/portfolio/installsolaroutputs.h"

#include "toolkit/frame/commandids.h"
#include "views/portfolio/solaroutputs.h"
#include "views/shell/shell.h"

void installSolarOutputs(Shell &shell)
{
    static constexpr std::pair<CommandId, void (*)()> outputs[] = {
        {ID_FVE_WORD, writeSelectedFveReport},
        {ID_FVE_WORDA_1, [] { writeAllFveReports(FveReports::All); }},
        {ID_FVE_WORDA_2, [] { writeAllFveReports(FveReports::OnlyNew); }},
        {ID_FVE_EXCEL, writeFveWorkbook},
        {ID_FVE_SEZNAM, writeRuianList},
    };
    for (const auto &[command, write] : outputs)
        shell.commands().on(command, write, shell.withValuation());
}
