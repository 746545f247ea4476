# What ./play and ./test share. They run it from the top of the checkout.

# apt OPTION...: as root, and patiently. On a machine that has just been switched on, the system itself may be installing.
# apt-get waits for that, but not for somebody who reads the lists of packages.
apt() {
    local as_root=() complaint waited=0
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    until complaint=$("${as_root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive \
        apt-get -o DPkg::Lock::Timeout=300 "$@" 3>&2 2>&1 >&3); do
        if [[ $complaint != *"Could not get lock"* ]] || ((waited >= 300)); then
            echo "$complaint" >&2
            return 1
        fi
        ((waited > 0)) || echo "Waiting for another program that is installing packages" >&2
        sleep 3
        ((waited += 3))
    done
}

# install_packages PURPOSE...: installs those packages of tools/packages.txt that are missing, and only then asks apt.
install_packages() {
    local purpose package wanted=() missing=()
    for purpose in "$@"; do
        wanted+=($(sed -n "s/^$purpose: //p" tools/packages.txt))
    done
    if [ ! -r /var/lib/dpkg/status ]; then
        [ -d build ] || echo "This system has no apt. Vantor needs what Debian calls: ${wanted[*]}" >&2
        return 0
    fi

    local installed
    installed=$(awk '$1 == "Package:" {name = $2} $0 == "Status: install ok installed" {print name}' /var/lib/dpkg/status)
    for package in "${wanted[@]}"; do
        [[ $'\n'$installed$'\n' = *$'\n'"$package"$'\n'* ]] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    echo "Installing ${missing[*]}" >&2
    if [ "$(id -u)" != 0 ] && ! sudo true; then
        echo "Install them as root, and start again." >&2
        return 1
    fi
    apt -qq update
    apt install -y --no-install-recommends "${missing[@]}"
}

# build FOLDER TARGETS [CMAKE OPTION]...: configures if it has to, and builds.
build() {
    local folder=$1 targets=$2 option
    shift 2
    local configured=$([ -f "$folder/build.ninja" ] && echo yes)
    for option in "$@"; do
        grep -qsx "${option#-D}" "$folder/CMakeCache.txt" || configured=
    done
    [ "$configured" ] || cmake -S . -B "$folder" -G Ninja --log-level=WARNING "$@" >&2
    ninja -C "$folder" $targets >&2
}
