#!/usr/bin/env bash
# Runs a command on another Debian, in a clone of the last commit: "scripts/on-debian.sh trixie ./check".
# The system stays in /var/tmp/debian-trixie, and what was built there, too; fetching it takes some minutes, once.
set -euo pipefail
if [ $# -lt 2 ]; then
    echo "Usage: $0 SUITE COMMAND..." >&2
    exit 2
fi
[ "$(id -u)" = 0 ] || exec sudo "$0" "$@"
root=$(cd "$(dirname "$0")/.." && pwd)
suite=$1
shift
system=/var/tmp/debian-$suite
if [ ! -e "$system/ready" ]; then
    command -v debootstrap >/dev/null || apt-get install -y -qq debootstrap >/dev/null
    rm -rf --one-file-system "$system"                       # what an interrupted run has left
    debootstrap --variant=minbase "$suite" "$system" "" sid  # as sid: it may not know the newest names yet
    touch "$system/ready"
fi
cp /etc/resolv.conf "$system/etc/"
git init -q "$system/project"
git -C "$system/project" fetch -q "$root" HEAD
git -C "$system/project" reset -q --hard FETCH_HEAD

# In a mount namespace of its own, all mounts go with the command.
exec unshare --mount bash -c '
    system=$1
    shift
    for folder in proc sys dev; do mount --rbind "/$folder" "$system/$folder"; done
    exec env -i HOME=/root TERM=xterm PATH=/usr/sbin:/usr/bin:/sbin:/bin \
        chroot "$system" bash -c "cd /project && exec \"\$@\"" bash "$@"' bash "$system" "$@"
