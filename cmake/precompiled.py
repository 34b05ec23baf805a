#!/usr/bin/env python3
"""Prints our own headers that go into the precompiled ones, with all that they include."""
import re
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
INCLUDE = re.compile(r'^\s*#\s*include\s*["<]([^">]+)[">]', re.M)


def add(name, found):
    path = next((folder / name for folder in (ROOT / 'src', ROOT) if (folder / name).is_file()), None)
    if path and path not in found:
        found.add(path)
        for included in INCLUDE.findall(path.read_text()):
            add(included, found)


headers = set()
add('proto/pch.h', headers)
print(*sorted(path.relative_to(ROOT) for path in headers), sep='\n')
