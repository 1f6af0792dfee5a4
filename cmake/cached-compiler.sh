#!/bin/sh
# Compiles through ccache. A precompiled header is large; the cache reads the short checksum beside it instead.
export CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
ccache "$@" || exit
case "$*" in
*"-x c++-header"*)
    while [ "$1" != -o ]; do shift; done
    cksum <"$2" >"$2.sum"
    ;;
esac
