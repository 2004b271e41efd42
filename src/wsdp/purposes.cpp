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

    std::vector<WsdpUcel> Ucely;
};
} // namespace

std::span<const Field> WsdpUcel::fields()
{
    static constexpr Field table[] = {field<&WsdpUcel::kod>("kod"), field<&WsdpUcel::nazev>("nazev")};
    return table;
}

std::span<const Field> KeptPurposes::fields()
{
    static constexpr Field table[] = {field<&KeptPurposes::Ucely>("Ucely")};
    return table;
}

std::vector<WsdpUcel> wsdpPurposes(quint32 storedKod)
{
    KeptPurposes kept;
    loadOwnFile(kept, KeptPurposes::path());
    std::vector<WsdpUcel> &offered = kept.Ucely;
    offered.insert(offered.begin(), WsdpUcel());
    if (std::ranges::find(offered, storedKod, &WsdpUcel::kod) == offered.end())
        offered.push_back({storedKod, QString("účel č. %1").arg(storedKod)});
    return offered;
}

void fetchWsdpPurposes(CUZK_WSDP &client)
{
    constexpr quint32 lastKod = 99;
    const WsdpAnswer answer = client.call(WsdpRequest("ciselnik", "seznamUcelu"));
    KeptPurposes kept{wsdpEach(answer.response(), "ucel", [](XmlNode ucel) {
        return WsdpUcel{wsdpNumber(ucel, "kod"), ucel.text("nazev").simplified()};
    })};
    std::erase_if(kept.Ucely, [](const WsdpUcel &ucel) { return ucel.kod == 0 || ucel.kod > lastKod; });
    if (answer.verdict.failed() || kept.Ucely.empty())
        return;
    CreateFolderPath(folders().own);
    saveOwnFile(recordType<KeptPurposes>(), &kept, nullptr, KeptPurposes::path());
}
