#!/usr/bin/env bash
# Which screens look different since an older commit: tools/look/changed.sh OLD [SCREEN ...]
# It builds both, draws the screens (all, with the moments of races, or those whose names begin so) and lays each that
# differs on a sheet, old beside new. One look is compared, en-1280, unless LOOK names another ("ru-2400") or is "all".
# The same screen gives the same picture to the byte, so each row is a real change.
set -euo pipefail
cd "$(dirname "$0")/../.."
source tools/setup.sh
[ $# -gt 0 ] || { sed -n '2,5s/^# //p' "$0"; exit 2; }
install_packages play test
old=$(git rev-parse --verify --short=12 "$1^{commit}")
shift
look=${LOOK:-en-1280}
here=$PWD
looks=$here/build/looks

# draw TREE PICTURES [CMAKE OPTION]...: the wanted screens of that checkout.
draw() {
    local filter='*EveryScreen.*:*RaceScreens.*' screen
    if [ ${#screens[@]} -gt 0 ]; then
        filter=
        for screen in "${screens[@]}"; do filter+="*EveryScreen.*/$screen*:"; done
    fi
    mkdir -p "$2"
    (
        cd "$1"
        export VANTOR_PICTURES=$2
        shift 2
        build build game_tests -DVANTOR_TESTS:BOOL=ON "$@"
        [ "$look" = all ] || export VANTOR_LOOK=$look
        build/game_tests --gtest_list_tests --gtest_filter="$filter" | sed -n 's/^  \([^ ]*\).*/\1/p' |
            xargs -P "$(nproc)" -I{} build/game_tests --gtest_brief=1 --gtest_filter='*Screen*.{}' >/dev/null || true
    )
}

screens=("$@")
# The old commit's pictures are kept, since it will not change.
before=$looks/$old-$look
if [ ! -e "$before/whole" ]; then
    tree=$looks/tree
    git worktree prune
    [ -e "$tree/.git" ] || git worktree add --quiet --detach "$tree" "$old"
    git -C "$tree" checkout --quiet --detach "$old"
    draw "$tree" "$before" "-DVANTOR_TEST_FILES:STRING=tests/screens/"
    [ ${#screens[@]} -gt 0 ] || touch "$before/whole"
fi
after=$(mktemp -d)
trap 'rm -rf "$after"' EXIT
draw "$here" "$after"
if [ -z "$(ls "$after")" ]; then
    echo "No picture was made: is there such a screen, and does VANTOR_TEST_FILES of build/ include tests/screens?" >&2
    exit 1
fi
tools/look/sheet.py "$before" "$after" "${SHEET:-build/changed.jpg}"
