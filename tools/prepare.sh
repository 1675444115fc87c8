# What the system needs from Debian 12, and the steps that ./run and ./test share.
# Both read this file after they have set $home, the folder of the repository.

for_running=(
    g++ cmake ninja-build
    qt6-base-dev qt6-svg-dev qt6-translations-l10n libgl1-mesa-dev libsqlite3-dev libgmp-dev libxlsxwriter-dev
    libzip-dev libcurl4-openssl-dev ca-certificates xdg-utils # to read workbooks and to send mail
    libcups2-dev # to print
    fonts-open-sans fonts-liberation # for the screen and for paper
    xvfb openbox x11-utils imagemagick # to show a window where there is no display
)
for_testing=(
    "${for_running[@]}"
    libgtest-dev clang-format
    python3-aiosmtpd openssl # a mail server and its certificate
    python3-dbfread libreoffice-calc # other programs that must be able to read tables and workbooks
    libreoffice-writer # for the notes
    xdotool poppler-utils # to type at the real programs, and to read what they print
)

fail()
{
    echo "$*" >&2
    exit 1
}

# Installs those of the packages that are missing; asks apt only when there are any.
install_missing()
{
    local package installed missing=() as_root=()
    installed=" $(dpkg-query -W -f '${Package}=${db:Status-Status} ' "$@" 2>/dev/null || true)"
    for package; do
        [[ $installed == *" $package=installed "* ]] || missing+=("$package")
    done
    ((${#missing[@]})) || return 0

    echo "Installing ${missing[*]}"
    command -v apt-get >/dev/null || fail "This needs Debian 12: there is no apt-get here."
    if ((EUID != 0)); then
        command -v sudo >/dev/null || fail "Please install these packages as root first: ${missing[*]}"
        as_root=(sudo)
    fi
    "${as_root[@]}" apt-get -q update || echo "The package lists couldn't be renewed; trying with those at hand."
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get -q -y -o DPkg::Lock::Timeout=300 --no-install-recommends install "${missing[@]}"
}

# share FOLDER NEW: a group that shares FOLDER gets all that this user has made of NEW in it, whatever his umask says.
# Where FOLDER has an access list ("+"), what looks like the group's right is the list's mask: all stays as it is.
share()
{
    if [[ ! -k $1 && $(ls -ld "$1") == ?????w????[!+]* ]] &&
        find "$2" -user "$EUID" -exec chgrp --reference="$1" {} + 2>/dev/null; then
        find "$2" -user "$EUID" -exec chmod g+rwX {} +
    fi
}

# Lets those build next who own or share this copy of the system, also after a build by root.
hand_over()
{
    share "$home" "$home/build"
    ((EUID != 0)) || chown -Rh --reference="$home" "$home/build" || true
}

# Whether this user may build in FOLDER, which need not be there yet. Files of others are replaced; only ninja writes on
# its own. Within "build", the tests are a build for themselves.
may_build()
{
    mkdir -p "$1" 2>/dev/null &&
        [[ -z $(find "$1" -path "$1/test" -prune -o \( -type d -o -name '.ninja_*' \) ! -writable -print -quit \
            2>/dev/null) ]]
}

# build FOLDER OPTION...: the options count when the folder is new; ninja sees to later changes.
build()
{
    local folder=$1
    shift
    may_build "$folder" || fail "You may not write to all of $folder: make it yours, or use a copy of your own."
    # cmake sets the mode of what it writes, which only the owner may: another user's work is done anew.
    [[ -O $folder/build.ninja ]] || rm -rf "$folder"/{build.ninja,.rcc}
    if [[ ! -f $folder/build.ninja ]]; then
        if command -v ccache >/dev/null; then
            set -- "$@" -DCMAKE_CXX_COMPILER_LAUNCHER=ccache
        fi
        cmake -S "$home" -B "$folder" -G Ninja "$@"
    fi
    local failed=0
    ninja -C "$folder" || failed=$?
    hand_over
    return $failed
}
