#include "wsdp/purposes.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "wsdp/client.h"

#include <algorithm>

namespace {
struct KeptPurposes {
    static constexpr const char *element = "WSDP_Ucely";
    static std::span<const Field> fields();
    static QString path() { return ownFile("WSDP_Ucely.xml"); }

    std::vector<WsdpPurpose> Ucely;
};
} // namespace

std::span<const Field> WsdpPurpose::fields()
{
    static constexpr Field table[] = {field<&WsdpPurpose::kod>("kod"), field<&WsdpPurpose::nazev>("nazev")};
    return table;
}

std::span<const Field> KeptPurposes::fields()
{
    static constexpr Field table[] = {field<&KeptPurposes::Ucely>("Ucely")};
    return table;
}

std::vector<WsdpPurpose> wsdpPurposes(quint32 storedCode)
{
    KeptPurposes kept;
    loadOwnFile(kept, KeptPurposes::path());
    std::vector<WsdpPurpose> &offered = kept.Ucely;
    offered.insert(offered.begin(), WsdpPurpose());
    if (std::ranges::find(offered, storedCode, &WsdpPurpose::kod) == offered.end())
        offered.push_back({storedCode, QString("účel č. %1").arg(storedCode)});
    return offered;
}

void fetchWsdpPurposes(CUZK_WSDP &client)
{
    constexpr quint32 lastCode = 99;
    const WsdpAnswer answer = client.call(WsdpRequest("ciselnik", "seznamUcelu"));
    KeptPurposes kept{wsdpEach(answer.response(), "ucel", [](XmlNode ucel) {
        return WsdpPurpose{wsdpNumber(ucel, "kod"), ucel.text("nazev").simplified()};
    })};
    std::erase_if(kept.Ucely, [](const WsdpPurpose &ucel) { return ucel.kod == 0 || ucel.kod > lastCode; });
    if (answer.verdict.failed() || kept.Ucely.empty())
        return;
    CreateFolderPath(folders().own);
    saveOwnFile(recordType<KeptPurposes>(), &kept, nullptr, KeptPurposes::path());
}
