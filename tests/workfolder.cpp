/*
 * Makes a uniquely named temporary folder, fills it with a copy of DELIVERED and deletes it on
 * destruction.
 */
#include "workfolder.h"

#include <cstdlib>
#include <stdexcept>

WorkFolder::WorkFolder()
{
    std::string name = (std::filesystem::temp_directory_path() / "udovant-XXXXXX").string();
    if (mkdtemp(name.data()) == nullptr)
        throw std::runtime_error("no temporary folder");
    path_ = name;
    std::filesystem::copy(DELIVERED, path_, std::filesystem::copy_options::recursive);
}

WorkFolder::~WorkFolder()
{
    // With an error code remove_all reports failure without throwing, which a destructor must not
    // do.
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
}
