# Sourced by play and check: installs the packages that are missing, and nothing when all are there.
mapfile -t packages < <(grep -v '^#' "$root/scripts/packages.txt")
installed=" $(dpkg-query -W -f='${db:Status-Status}:${Package} ' "${packages[@]}" 2>/dev/null || true)"
missing=()
for package in "${packages[@]}"; do
    [[ $installed = *" installed:$package "* ]] || missing+=("$package")
done

if [ ${#missing[@]} -gt 0 ]; then
    echo "Installing: ${missing[*]}"
    sudo=()
    if [ "$(id -u)" != 0 ]; then
        if ! command -v sudo >/dev/null; then
            echo "There is no sudo here. Run this as root, then try again:" >&2
            echo "apt-get install --no-install-recommends ${missing[*]}" >&2
            exit 1
        fi
        sudo=(sudo)
    fi
    "${sudo[@]}" apt-get update -qq
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
fi

# build <preset> [targets...]: the build tool takes a while to find out that there is nothing to do, so it is only asked
# when a file or a folder has changed since it last succeeded. "c" is for files that came with an old date.
build() {
    local preset=$1
    shift
    local folder="$root/build/$preset"
    local done="$folder/built-${*:-all}"
    # Where the project was moved or copied, its build still speaks of the old place.
    if [ ! -f "$folder/build.ninja" ] ||
        [ ! "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt")" -ef "$root" ]; then
        rm -f "$folder"/built-*
        cmake --fresh --preset "$preset" >/dev/null
    fi
    if [ -f "$done" ] && [ -z "$(find "$root"/{CMakeLists.txt,CMakePresets.json,bench,cmake,sample,scripts,src,tests,tools} \
                                      -newercm "$done" -print -quit)" ]; then
        return
    fi
    touch "$done.begun"  # what changes while it builds counts as changed
    cmake --build --preset "$preset" ${1:+--target "$@"}
    mv "$done.begun" "$done"
}
