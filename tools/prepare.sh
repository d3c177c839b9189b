# Sourced by ./play and ./test: installs missing packages and builds one preset.

fail() {
    echo "$*" >&2
    exit 1
}

# install_packages SECTION...: installs what these sections of tools/packages.txt list, as far as it is missing.
install_packages() {
    local wanted missing=()
    wanted=$(awk -v sections="$(printf '[%s]' "$@")" '/^\[/ { on = index(sections, $0); next } on && !/^#/' tools/packages.txt)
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
    } 2>&1 | tee "$log" | show_installing
    [ "${PIPESTATUS[0]}" = 0 ] || fail "Installing packages failed; the last lines of $log: $(tail -n 3 "$log")"

    # Builds that were configured without the new packages leave out what needs them.
    local configured
    for configured in build/*/CMakeCache.txt; do
        [ ! -f "$configured" ] || cmake "${configured%/*}" >"$log" 2>&1 || fail "Configuring failed: $(tail -n 20 "$log")"
    done
}

# Turns apt's output into a line for every twentieth package.
show_installing() {
    local line count=0
    while IFS= read -r line; do
        [[ $line == "Setting up "* ]] && ((++count % 20 == 0)) && echo "  $count packages set up"
    done
    return 0
}

# Turns ninja's output into one line that counts up, or without a terminal into a line every 15 seconds.
show_building() {
    local line last=$SECONDS shown=
    while IFS= read -r line; do
        [[ $line =~ ^\[([0-9]+)/([0-9]+)\]\ Building ]] || continue
        if [ -t 1 ]; then
            printf '\rBuilding: %s of %s ' "${BASH_REMATCH[1]}" "${BASH_REMATCH[2]}"
            shown=1
        elif ((SECONDS - last >= 15)); then
            echo "Building: ${BASH_REMATCH[1]} of ${BASH_REMATCH[2]}"
            last=$SECONDS
        fi
    done
    [ -z "$shown" ] || printf '\r\033[K'
}

# build PRESET [TARGET...]: configures when needed, builds, and shows only its progress unless something is wrong.
build() {
    local preset=$1
    shift
    export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1
    export CCACHE_SLOPPINESS=pch_defines,time_macros
    if [ ! -f "build/$preset/build.ninja" ]; then
        cmake --preset "$preset" >"$log" 2>&1 || fail "Configuring failed: $(tail -n 20 "$log")"
    fi
    cmake --build "build/$preset" ${1:+--target "$@"} 2>&1 | tee "$log" | show_building
    [ "${PIPESTATUS[0]}" = 0 ] ||
        fail "The build failed: $(grep -m 20 -A 5 -E 'error|FAILED|undefined' "$log" || tail -n 40 "$log")"
}

mkdir -p build || fail "Can't write to $PWD."
log=$PWD/build/last.log
