#include "views/datacard/install.h"

#include "datacard/cardwiring.h"
#include "views/shell/shell.h"

void installDataCards(Shell &shell)
{
    connectDataCards(&shell);
}
