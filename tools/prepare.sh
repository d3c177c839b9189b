# Sourced by ./play and ./test: installs missing packages and builds one preset.

fail() {
    echo "$*" >&2
    exit 1
}

# packages_of SECTION...: prints what these sections of tools/packages.txt list.
packages_of() {
    awk -v sections="$(printf '[%s]' "$@")" '/^\[/ { on = index(sections, $0); next } on && !/^#/' tools/packages.txt
}

# apt_get ARGUMENTS...: runs apt-get as root. While another one runs, as on a new machine that updates itself, it tries again.
apt_get() {
    local give_up=$((SECONDS + 300))
    until "${root[@]}" env DEBIAN_FRONTEND=noninteractive LC_ALL=C apt-get "$@"; do
        sleep 3
        tail -n 3 "$log" | grep -q "Could not get lock" && ((SECONDS < give_up)) || return 1
    done
}

# install_packages SECTION...: installs what these sections list, as far as it is missing.
install_packages() {
    local missing=()
    command -v dpkg-query >/dev/null || fail "This project builds on Debian 12, and this machine has no Debian packages."
    for package in $(packages_of "$@"); do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    local root=()
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "Packages are missing, and installing them needs root. For ./play and ./test:" \
            "apt-get install --no-install-recommends" $(packages_of play test)
        root=(sudo)
    fi
    echo "Installing ${#missing[@]} packages and what they need: ${missing[*]}"
    {
        apt_get update && apt_get install -y --no-install-recommends "${missing[@]}"
    } 2>&1 | tee "$log" | show_installing
    [ "${PIPESTATUS[0]}" = 0 ] || fail "Installing packages failed; the last lines of $log: $(tail -n 3 "$log")"

    # Builds that were configured without the new packages leave out what needs them.
    local configured
    for configured in build/*/CMakeCache.txt; do
        is_of_this_checkout "${configured%/*}" || continue
        cmake "${configured%/*}" >"$log" 2>&1 || fail "Configuring failed: $(tail -n 20 "$log")"
    done
}

# show_progress TEXT: keeps one line up to date, or without a terminal prints a line every 15 seconds.
show_progress() {
    if [ -t 1 ]; then
        printf '\r\033[K%s ' "$1"
    elif ((SECONDS - ${last_shown:=$SECONDS} >= 15)); then
        echo "$1"
        last_shown=$SECONDS
    fi
}

end_progress() {
    [ ! -t 1 ] || printf '\r\033[K'
}

# Turns apt's output into one line that counts up.
show_installing() {
    local line all= loaded=0 set_up=0
    while IFS= read -r line; do
        case $line in
        *" newly installed, "*)
            all=${line%% newly*}
            all=${all##* }
            ;;
        "Need to get "*)
            line=${line#Need to get }
            echo "Loading $all packages, ${line%% of*}."
            ;;
        *"Could not get lock"*) show_progress "Waiting until this machine has installed something else." ;;
        Get:*) [ -z "$all" ] || show_progress "Loading: $((++loaded)) of $all" ;;
        "Setting up "*) show_progress "Setting up: $((++set_up)) of $all" ;;
        esac
    done
    end_progress
}

# Turns ninja's output into one line that counts up. Returns 1 if the disk was full.
show_building() {
    local line is_full=0
    while IFS= read -r line; do
        [[ $line != *"No space left on device"* ]] || is_full=1
        [[ $line =~ ^\[([0-9]+)/([0-9]+)\]\ Building ]] || continue
        show_progress "Building: ${BASH_REMATCH[1]} of ${BASH_REMATCH[2]}"
    done
    end_progress
    return $is_full
}

free_space() {
    df -h --output=avail,target . /tmp "$HOME" | awk 'NR > 1 && !shown[$2]++ { print $1 " free on " $2 }'
}

# is_of_this_checkout FOLDER: a build folder names all paths from the root, so one that was moved or copied with its
# checkout would build the sources of the old place.
is_of_this_checkout() {
    [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt" 2>/dev/null)" -ef . ]
}

# build PRESET [TARGET...]: configures when needed, builds, and shows only its progress unless something is wrong.
build() {
    local preset=$1 lock
    shift
    exec {lock}>"build/$preset.lock" # two builds of one folder at once would spoil each other
    if ! flock --nonblock "$lock"; then
        echo "Waiting for another build of build/$preset."
        flock "$lock"
    fi
    is_of_this_checkout "build/$preset" || rm -rf "build/$preset"
    if [ ! -f "build/$preset/build.ninja" ]; then
        cmake --preset "$preset" >"$log" 2>&1 || fail "Configuring failed: $(tail -n 20 "$log" && free_space)"
    fi
    cmake --build "build/$preset" ${1:+--target "$@"} 2>&1 | tee "$log" 2>/dev/null | show_building
    local results=("${PIPESTATUS[@]}")
    exec {lock}>&- # the game doesn't keep it
    [ "${results[0]}" != 0 ] || return 0
    [ "${results[2]}" = 0 ] || fail "The build failed, since a disk is full:" $(free_space)
    fail "The build failed: $(grep -m 20 -A 5 -E 'error|FAILED|undefined' "$log" || tail -n 40 "$log")"
}

log=$PWD/build/$(basename "$0").log # ./play and ./test may run at once
{ mkdir -p build && : >>"$log"; } 2>/dev/null || fail "Can't write to $PWD/build, as $(id -un). Building needs a checkout of your own."
