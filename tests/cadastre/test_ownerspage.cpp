#include "cadastre/ownerspage.h"

#include <gmock/gmock.h>

static QString pageWith(const QString &rows)
{
    return "<table summary=\"Atributy parcely\"><tr><td>Výměra</td><td>120</td></tr></table>"
           "<h2>Vlastníci, jiní oprávnění</h2><table summary=\"Vlastníci, jiní oprávnění\" class=\"zarovnat\"><tbody>"
           "<tr><th>Vlastnické právo</th><th>Podíl</th></tr>"
           + rows + "</tbody></table><table><tr><td>Způsob ochrany</td></tr></table>";
}

TEST(OwnersPage, GivesALineForEachOwner)
{
    const std::pair<const char *, const char *> cases[] = {
        {"<tr><td>Novák Jan, Lhota 5</td><td class=\"right\">1/2</td></tr>", "Novák Jan, Lhota 5    1/2"},
        {"<tr><td>Česká republika</td><td></td></tr><tr><th>Právo hospodařit</th></tr><tr><td>Lesy</td></tr>",
         "Česká republika\r\nLesy"},
        {"<tr><td>A</td></tr><tr class=\"even\"><td>B</td><td>1/4</td></tr><tr><td>C</td><td>3/4</td></tr>",
         "3 vlastníků\r\nA\r\nB    1/4\r\nC    3/4"},
        {"<tr><td>\n<i title=\"a > b\">Dub &amp; syn&nbsp;&lt;DS&gt;<br>Pr&#225;h&#x61; &amp;lt; &bad;</i><!-- x "
         "--></td></tr>",
         "Dub & syn <DS> Práha &lt; &bad;"},
    };
    for (const auto &[rows, owners] : cases)
        EXPECT_EQ(readOwnersPage(pageWith(rows)).value_or("none"), owners);
}

TEST(OwnersPage, IsNotMistakenForAnother)
{
    const QString page = pageWith("<tr><td>Novák Jan</td></tr>");
    EXPECT_FALSE(readOwnersPage("<div id=\"ctl00_bodyPlaceHolder_panelPrihlaseniCaptcha\"></div>" + page));
    EXPECT_FALSE(readOwnersPage(QString(page).replace("h2", "h3")));
    EXPECT_FALSE(readOwnersPage(page.left(page.indexOf("</tbody>"))));
}
