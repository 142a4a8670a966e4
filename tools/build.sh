# Shared by ./play, ./test and tools/*/make: installs missing packages of packages.txt, then builds.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

# show_progress TITLE: filters the output of ninja or apt. Prints the progress in steps of 10 % and passes on
# warnings and errors.
show_progress() {
    local line percent shown=0
    while IFS= read -r line; do
        if [[ $line =~ ^\[([0-9]+)/([0-9]+)\]\ (Build|Link) ]]; then
            percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2]))
        elif [[ $line =~ ^pmstatus:[^:]*:([0-9]+) ]]; then
            percent=${BASH_REMATCH[1]}
        else
            [[ $line =~ ^(\[|-- |dlstatus|pmstatus|ninja: no work|ninja: Entering) ]] || echo "$line"
            continue
        fi
        ((percent / 10 > shown / 10)) || continue
        ((shown > 0)) || echo -n "$1"
        shown=$percent
        echo -n " $shown%"
    done
    ((shown == 0)) || echo
}

install_packages() {
    local missing log=$root/build/install.log
    missing=$(dpkg-query -W -f='${db:Status-Abbrev} ${Package}\n' $(<"$root/packages.txt") 2>/dev/null |
        awk '$1 == "ii" { print $2 }' | sort -u | comm -13 - <(sort -u "$root/packages.txt"))
    [ -z "$missing" ] && return
    echo "Installing from Debian:" $missing
    mkdir -p "$root/build"
    local as_root=()
    if [ "$(id -u)" != 0 ]; then
        as_root=(sudo)
        command -v sudo >/dev/null || { echo "There is no sudo. As root, run: apt-get install" $missing; return 1; }
    fi
    "${as_root[@]}" sh -c "exec 3>&1 >'$log' 2>&1; apt-get update -qq && DEBIAN_FRONTEND=noninteractive \
        apt-get install -y -qq --no-install-recommends -o Dpkg::Use-Pty=0 -o APT::Status-Fd=3 $(echo $missing)" |
        show_progress "Installed"
    ((PIPESTATUS[0] == 0)) && return
    tail -20 "$log"
    return 1
}

# build KIND TARGET [CMAKE OPTIONS]: configures build/KIND if it is new, then builds TARGET there
build() {
    local folder=$root/build/$1 target=$2
    shift 2
    install_packages
    [ -f "$folder/build.ninja" ] ||
        cmake -S "$root" -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER=clang++-19 "$@" >/dev/null
    ninja -C "$folder" "$target" 2>&1 | show_progress "Built"
    return "${PIPESTATUS[0]}"
}
