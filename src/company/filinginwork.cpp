// A filing that a data-entry form works on.
#include "company/company.h"

std::string FilingInWork::accept(std::initializer_list<Need> needs)
{
    const std::vector<RowLock> before = std::move(held_); // kept until the same rows are held again
    held_.clear();
    for (Need need : needs) {
        if (std::string refusal = look(need); !refusal.empty()) {
            letGo();
            return refusal;
        }
    }
    lastTransfer_ = pobtultt(tables_, filing_);
    return {};
}

std::string FilingInWork::look(Need need)
{
    const auto hold = [&](const AnyRow &row) {
        auto lock = tables_.tryLock(row);
        if (lock)
            held_.push_back(std::move(*lock));
        return lock.has_value();
    };
    switch (need) {
    case Need::Company:
        company_ = tables_.find(EMPRESAS::iempresa, filing_.entityType, filing_.company);
        return company_ ? "" : "No existe empresas.";
    case Need::Delivery:
        delivery_ = tables_.find(ENTREGAS::ientreg1, filing_);
        if (!delivery_)
            return "No existe Entregas.";
        return hold(*delivery_) ? "" : "Entregas reservado por otro";
    case Need::Transfer:
        transfer_ = tables_.find(TRANSFER::ibalance, filing_);
        return transfer_ ? "" : "No existe Transferencias.";
    case Need::OwnTransfer:
        transfer_ = tables_.find(TRANSFER::ibalance, filing_);
        return !transfer_ || hold(*transfer_) ? "" : "Registro  reservado por otro";
    }
    return {};
}

void FilingInWork::stamp()
{
    auto delivery = tables_.find(ENTREGAS::ientreg1, filing_);
    if (delivery && (*delivery)[ENTREGAS::infulttrf] != lastTransfer_)
        tables_.save(delivery->set(ENTREGAS::infulttrf, lastTransfer_));
}

void FilingInWork::letGo()
{
    held_.clear();
}

void FilingInWork::removeTransfer(AnyTag ownLines)
{
    if (ownLines) {
        Group lines(tables_);
        for (auto line : tables_.rows(KeyStart(ownLines).add(filing_)))
            lines.add(OpenTable::Change::Kind::Remove, std::move(line));
        lines.commit();
    }
    if (auto transfer = tables_.find(TRANSFER::ibalance, filing_))
        tables_.remove(*transfer);
    transfer_.reset();
    stamp();
    letGo();
}
