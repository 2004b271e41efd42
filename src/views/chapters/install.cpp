#include "views/chapters/install.h"

#include "views/chapters/installphotos.h"
#include "views/shell/shell.h"

void installChapters(Shell &shell)
{
    installPhotosAndSources(shell);
}
