#!/usr/bin/env bash
# Builds fuzz/NAME.cpp with address checks and runs it on the inputs in fuzz/NAME, as in: tools/fuzz.sh server -runs=200000
# Further options go to libFuzzer. What it learns and what it finds stays in build-fuzz.
set -euo pipefail
cd "$(dirname "$0")/.."
source tools/setup.sh
install_packages play test

name=$1
shift
build build-fuzz "fuzz_$name" -DVANTOR_TESTS:BOOL=ON -DVANTOR_SANITIZE:BOOL=ON -DVANTOR_FUZZ:BOOL=ON
mkdir -p "build-fuzz/corpus/$name" "fuzz/$name"
"build-fuzz/fuzz_$name" -timeout=10 -max_len=16384 -artifact_prefix=build-fuzz/ "$@" "build-fuzz/corpus/$name" "fuzz/$name"
