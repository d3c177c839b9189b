# Sourced by ./play and ./test: installs missing packages and builds one preset.

fail() {
    echo "$*" >&2
    exit 1
}

install_packages() {
    local wanted missing=()
    wanted=$(grep -v '^#' tools/packages.txt)
    command -v dpkg-query >/dev/null || fail "This project builds on Debian 12, and this machine has no Debian packages."
    for package in $wanted; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    local root=()
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "These packages are missing, and installing them needs root: ${missing[*]}"
        root=(sudo)
    fi
    echo "Installing ${#missing[@]} packages: ${missing[*]}"
    {
        "${root[@]}" apt-get update && "${root[@]}" env DEBIAN_FRONTEND=noninteractive \
            apt-get install -y --no-install-recommends "${missing[@]}"
    } >"$log" 2>&1 || fail "Installing packages failed; the last lines of $log: $(tail -n 3 "$log")"
}

# build PRESET [TARGET...]: configures when needed, builds, and keeps quiet unless something is wrong.
build() {
    local preset=$1
    shift
    export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=pch_defines,time_macros
    if [ ! -f "build/$preset/build.ninja" ]; then
        cmake --preset "$preset" >"$log" 2>&1 || fail "Configuring failed: $(tail -n 20 "$log")"
    fi
    cmake --build "build/$preset" ${1:+--target "$@"} >"$log" 2>&1 ||
        fail "The build failed: $(grep -m 20 -A 5 -E 'error|FAILED|undefined' "$log" || tail -n 40 "$log")"
}

mkdir -p build || fail "Can't write to $PWD."
log=$PWD/build/last.log
install_packages
