// The dialog in which the appraiser browses the listing portals, reads the advert that he sees, corrects it and adds it to
// the analyses of the open valuation.
//
//     WebDlg dialog(this);
//     dialog.exec();
//     if (dialog.insertedCount() > 0)
//         postAnalysesChanged();
#pragma once

#include "analysis/listings/listing.h"
#include "analysis/listings/listingpictures.h"
#include "toolkit/browser/browserdialog.h"

class PictureBox;

class WebDlg : public BrowserDialog {
    Q_OBJECT

public:
    // An advert without a category goes to the lists of buildings, or on demand to those of land.
    explicit WebDlg(QWidget *parent = nullptr, bool landWhenUncategorised = false);

    int insertedCount() const { return inserted; }

protected:
    void OnDataChanged(int id) override;

private:
    // Runs in a job. Without a listing it may tell why.
    using Reader = std::function<std::optional<Listing>(const std::atomic<int> &stop, QString *error)>;

    void addPortals();
    void addListing();

    void OnReadListing();
    void OnPageText(const QString &page);
    void FinishListing(const Reader &read);
    void ClearListing();
    void showListing();
    void OnCategoryMenu();
    void OnAddToAnalysis();

    const bool landWhenUncategorised;
    int inserted = 0;
    bool isReading = false; // the text of a page that was asked for twice may come meanwhile
    Listing listing;
    ListingPictures pictures;
    PictureBox *const mainPicture;
};
