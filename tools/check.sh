#!/usr/bin/env bash
# What tests can't see: the format, who may include whom, whether made data is up to date, and clang-tidy's findings. It
# needs a build: run ./test first.
set -uo pipefail
cd "$(dirname "$0")/.."
status=0

find src tests benchmarks fuzz tools \( -name '*.cpp' -o -name '*.h' \) -print0 |
    xargs -0 -P "$(nproc)" -n 100 clang-format-19 --dry-run --Werror || status=1

# may_include FOLDER PATTERN: the folder's sources include no header of ours but those in the pattern's folders.
may_include() {
    if grep -rn '^#include "' "src/$1" | grep -vE "#include \"($2)/"; then
        echo "src/$1 may include only: $2" >&2
        status=1
    fi
}
may_include engine 'engine'
may_include core 'engine|core'
# Programs use the game, never the other way round.
for folder in src/*/; do
    case $folder in */app/ | */localserver/) continue ;; esac
    grep -rnE '^#include "(app|localserver)/' "$folder" && status=1
done
tools/includes.py || status=1

# A folder's sources are compiled as one. Alone, one may lack what another includes for it. Those that differ from main
# are tried, and all where none does or there is no main, as in CI.
compile_alone() {
    local folder=$(dirname "${1#src/}")
    local compile=$(sed -n "s|^  \"command\": \"\(.*\) -o .*/unity/$folder\.cpp\",$|\1|p" build/compile_commands.json)
    $compile -fsyntax-only "$1"
}
export -f compile_alone
changed=$(git diff --name-only --diff-filter=d main -- 'src/*.cpp' 2>/dev/null)
xargs -P "$(nproc)" -n 1 bash -c 'compile_alone "$0"' <<<"${changed:-$(git ls-files 'src/*.cpp')}" || status=1

pyflakes3 $(git ls-files 'tools/*.py') | grep -vE 'import \*|star imports' && status=1

# The makers that need no picture or model give what is committed.
made() { cat content/Backend/*.json content/Career/*.json content/*Defs/*.json | md5sum; }
before=$(made)
tools/balance/make.py && tools/career/make.py && tools/drivers/definitions.py || status=1
if [ "$before" != "$(made)" ]; then
    echo "Made data was out of date: look at what git status names, and commit it" >&2
    status=1
fi

grep -o '"file": ".*/unity/[^"]*' build/compile_commands.json | cut -d '"' -f 4 |
    xargs -d '\n' -P "$(nproc)" -n 1 clang-tidy-19 -p build --config-file=.clang-tidy --quiet 2>&1 |
    sed '/warnings\? generated\.$/d' || status=1

exit $status
