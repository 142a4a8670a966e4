# Shared by ./play and ./test: installs what packages.txt names and this machine lacks, then builds.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

install_packages() {
    local missing
    missing=$(dpkg-query -W -f='${db:Status-Abbrev} ${Package}\n' $(<"$root/packages.txt") 2>/dev/null |
        awk '$1 == "ii" { print $2 }' | sort -u | comm -13 - <(sort -u "$root/packages.txt"))
    [ -z "$missing" ] && return
    echo "Installing" $missing >&2
    local as_root=()
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get update -qq >&2
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >&2
}

# build KIND TARGET [CMAKE OPTIONS]: into build/KIND
build() {
    local folder=$root/build/$1 target=$2
    shift 2
    install_packages
    [ -f "$folder/build.ninja" ] ||
        cmake -S "$root" -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER=clang++-19 "$@" >&2
    local quiet=--quiet
    [ -t 2 ] && quiet=
    ninja -C "$folder" $quiet "$target" >&2
}
