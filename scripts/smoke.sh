#!/usr/bin/env bash
# A short run of the release program on the sample game, without a screen or a sound card.
set -euo pipefail
root=$(cd "$(dirname "$0")/.." && pwd)
home=$(mktemp -d)  # for its saves
trap 'rm -rf "$home"' EXIT
sed "s|^Install=.*|Install=$home/|" "$root/build/release/game/store.ini" >"$home/store.ini"
SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy LP_NUM_THREADS=0 KESTROVA_STORE="$home/store.ini" \
    KESTROVA_SCRIPT="$root/scripts/smoke-script" timeout -k 5 60 "$root/build/release/bin/kestrova"
