# Sourced by play and check: installs the packages that are missing, and nothing when all are there.
if [ -n "${SUDO_USER:-}" ] && [ ! -O "$root" ]; then
    echo "Start it without sudo, or its files would belong to root. It asks where it needs sudo." >&2
    exit 1
fi
belong_to_root() { [ -n "$(find -H "$@" -user root ! -writable -print -quit 2>/dev/null)" ]; }
if belong_to_root "$root" -maxdepth 0 || belong_to_root "$root"/{build,SaveData} -maxdepth 2; then
    echo "Some files here belong to root, as after a start with sudo. Run this, then try again:" >&2
    printf 'sudo chown -RH --from=root %q: %q{,/*}\n' "$(id -un)" "$root" >&2
    exit 1
fi

mapfile -t packages < <(grep -v '^#' "$root/scripts/packages.txt")
list_installed() {
    dpkg-query -W -f=' ${db:Status-Status}:${Package} ${Version}' "${packages[@]}" 2>/dev/null || true
}
installed=$(list_installed)
missing=()
for package in "${packages[@]}"; do
    [[ $installed = *" installed:$package "* ]] || missing+=("$package")
done

if [ ${#missing[@]} -gt 0 ]; then
    echo "Installing: ${missing[*]}"
    sudo=()
    [ "$(id -u)" = 0 ] || sudo=(sudo)
    # Fetching the lists may fail, as when a repository is gone or the system fetches them itself: the old ones can do.
    if ! "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive sh -c '
        apt-get update -qq
        exec apt-get install -y -qq --no-install-recommends -o DPkg::Lock::Timeout=600 "$@" >/dev/null' \
        sh "${missing[@]}"; then
        echo "That failed. Run this as root, then try again:" >&2
        echo "apt-get install --no-install-recommends ${missing[*]}" >&2
        exit 1
    fi
    installed=$(list_installed)
fi

# build <preset> [targets...]: the build tool takes a while to find out that there is nothing to do, so it is only asked
# when a file or a folder has changed since it last succeeded. "-newercm" also finds files that came with an old date.
build() {
    local preset=$1
    shift
    local folder="$root/build/$preset"
    local done="$folder/built-${*:-all}"
    local begun="$folder/begun"  # when the last build began, and for what
    local sources=("$root"/{CMakeLists.txt,CMakePresets.json,bench,cmake,sample,scripts,src,tests,tools})
    # A build holds the names of its folder and of Debian's libraries: after a move, a copy or an upgrade it is made
    # anew. Of a package's version only what stands before the first dot counts. A build that doesn't say what it is for
    # is made anew, too.
    local system="$root$(sed 's/\.[^ ]*//g' <<<"$installed")"
    if [ -f "$done" ] && [ "$(cat "$begun" 2>/dev/null)" = "$system" ] &&
        [ -z "$(find "${sources[@]}" -newercm "$done" -print -quit)" ]; then
        return
    fi
    local odd=$'"#$&\'*;<>?[\\]^`|'
    [[ $root != *["$odd"]* ]] ||
        echo "If this fails, or begins anew each time: the build tools want none of these in the folder's name: $odd"
    mkdir -p "$folder"
    {
        flock -n 9 || { echo "Waiting for another build to end"; flock 9; }
        if [ "$(cat "$begun" 2>/dev/null)" != "$system" ]; then
            rm -f "$folder"/{built-*,.ninja_log}  # without its log the build tool makes everything anew
            cmake --fresh --preset "$preset" >/dev/null
            echo "$system" >"$begun"
        fi
        # The build tool knows only dates: what has come with an old one since gets a new one.
        find "${sources[@]}" -type f -regex '.*\(\.cpp\|\.h\|\.cmake\|/CMakeLists\.txt\)' \
            -newercm "$begun" ! -newer "$begun" -exec touch {} +
        touch "$begun"  # what changes while it builds counts as changed
        cmake --build --preset "$preset" ${1:+--target "$@"}
        touch -r "$begun" "$done"
    } 9>"$folder/lock"
}
