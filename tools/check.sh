#!/usr/bin/env bash
# What tests can't see: the format, the two layer rules, and clang-tidy's findings. It needs a build: run ./test first.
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

grep -o '"file": ".*/unity/[^"]*' build/compile_commands.json | cut -d '"' -f 4 |
    xargs -d '\n' -P "$(nproc)" -n 1 clang-tidy-19 -p build --config-file=.clang-tidy --quiet 2>&1 |
    sed '/warnings\? generated\.$/d' || status=1

exit $status
