#include "views/cadastre/install.h"

#include "cadastre/territory/ruianmanager.h"
#include "foundation/folders.h"
#include "foundation/net/services.h"
#include "views/shell/shell.h"

static void startRegister()
{
    g_RuianManager.setup(folders().ruianCache, services().dataServer);
    g_RuianManager.start();
}

static void endRegister()
{
    g_RuianManager.ReleaseAll();
    g_RuianManager.StopThread();
}

void installCadastre(Shell &shell)
{
    shell.steps.startingWork.add(100, "register", startRegister);
    shell.steps.ending.add(200, "register", endRegister);
}
