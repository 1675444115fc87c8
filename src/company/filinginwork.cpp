// A filing that a data-entry form works on.
#include "company/company.h"

// Checks the rows a filing needs, one by one, and keeps its delivery row up to date. The first
// refusal ends the check and frees a hold taken earlier in it; acceptance counts the transfers,
// and stamp() later writes that number.
std::string FilingInWork::accept(const std::vector<Need> &needs)
{
    for (const Need need : needs) {
        if (std::string refusal = look(need); !refusal.empty()) {
            delivery_.reset();
            return refusal;
        }
    }
    countTransfers();
    return {};
}

std::string FilingInWork::look(Need need)
{
    if (need == Need::Company)
        return tables_.find(EMPRESAS::iempresa, filing_.entityType, filing_.company) ? "" : "No existe empresas.";
    if (need == Need::Transfer)
        return tables_.find(TRANSFER::ibalance, filing_) ? "" : "No existe Transferencias.";
    const auto delivery = tables_.find(ENTREGAS::ientreg1, filing_);
    if (!delivery)
        return "No existe Entregas.";
    // The lock is local, so with FreeDelivery it ends on return; only HeldDelivery moves it to the
    // member.
    std::optional<RowLock> lock = tables_.tryLock(*delivery);
    if (!lock)
        return "Entregas reservado por otro";
    if (need == Need::HeldDelivery)
        delivery_ = std::move(lock);
    return {};
}

void FilingInWork::stamp()
{
    auto delivery = tables_.find(ENTREGAS::ientreg1, filing_);
    // Saves only when the number differs, and does nothing if the delivery row is gone.
    if (delivery && (*delivery)[ENTREGAS::infulttrf] != lastTransfer_)
        tables_.save(delivery->set(ENTREGAS::infulttrf, lastTransfer_));
}
