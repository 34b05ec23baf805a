#!/usr/bin/env python3
"""Chooses which source files are compiled together in clean builds.

Usage: batches.py MAX_LINES FILE…   prints "GROUP FILE" for each file that joins others.

Files of one batch share a translation unit, so a file may join only when nothing that the earlier
ones keep for themselves (unnamed namespaces, using declarations, macros) has a name that it uses.
So private names need not be unique.
"""
import functools
import re
import sys
from pathlib import Path

TOKEN = re.compile(r'[A-Za-z_]\w*|::|->|\.|[{}();=<>,\[\]:]|[^\s\w]')
NOISE = re.compile(
    r'//[^\n]*|/\*.*?\*/|R"(?P<d>\w*)\(.*?\)(?P=d)"|"(?:\\.|[^"\\\n])*"|\'(?:\\.|[^\'\\\n])+\'', re.S)
DEFINE = re.compile(r'^\s*#\s*define\s+(\w+)', re.M)
DIRECTIVE = re.compile(r'^\s*#(?:[^\n\\]|\\.|\\\n)*', re.M)
# Files with these headers are not batched: they define common words as macros, and the last one
# takes a minute to compile.
ALONE = re.compile(
    r'#\s*include\s*<(?:EGL/|GLES|X11/|SDL|AL/|sqlcipher|sqlite3|curl/|libsecret|boost/beast/websocket)')


INCLUDE = re.compile(r'^\s*#\s*include\s*"([^"]+)"', re.M)
ROOT = Path(__file__).resolve().parent.parent
FOLDERS = (ROOT / 'src', ROOT, ROOT / 'tests')


def read_words(text):
    """The names that the text uses, apart from those of members."""
    tokens = TOKEN.findall(DIRECTIVE.sub(' ', NOISE.sub(' ""', text)))
    return {t for i, t in enumerate(tokens)
            if (t[0].isalpha() or t[0] == '_') and (i == 0 or tokens[i - 1] not in ('.', '->', '::'))}


@functools.cache
def read_header(name):
    """The names in our header and those that it includes."""
    path = next((folder / name for folder in FOLDERS if (folder / name).exists()), None)
    if not path:
        return frozenset()
    text = path.read_text()
    return frozenset(read_words(text).union(*map(read_header, INCLUDE.findall(text))))


class Source:
    def __init__(self, path):
        self.path = path
        text = path.read_text()
        self.lines = text.count('\n')
        self.is_alone = bool(ALONE.search(text))
        self.uses = read_words(text).union(*map(read_header, INCLUDE.findall(text)))
        text = NOISE.sub(' ""', text)
        # The private names of the file, each with its declaration if repeating that is harmless,
        # otherwise None.
        self.own = {name: None for name in DEFINE.findall(text)}
        tokens = TOKEN.findall(DIRECTIVE.sub(' ', text))
        self.read_scope(tokens, 0, False)

    def read_scope(self, tokens, at, is_hidden):
        """Reads the declarations of a namespace; returns where it ends."""
        statement = []
        while at < len(tokens):
            token = tokens[at]
            if token == '}':
                return at + 1
            if token == ';':
                self.declare(statement, is_hidden)
                statement = []
            elif token == '{' and 'namespace' in statement:
                is_unnamed = statement[-1] == 'namespace'
                at = self.read_scope(tokens, at + 1, is_hidden or is_unnamed)
                statement = []
                continue
            elif token in '{(':
                statement.append(token)
                at = self.skip(tokens, at)
                statement.append(tokens[at - 1])
                # A body ends the declaration, unless it is an initializer or a variable follows.
                if token == '{' and '=' not in statement and tokens[at:at + 1] not in (['('], [';'], [',']):
                    self.declare(statement, is_hidden)
                    statement = []
                continue
            else:
                statement.append(token)
            at += 1
        return at

    @staticmethod
    def skip(tokens, at):
        depth = 0
        while at < len(tokens):
            depth += {'{': 1, '(': 1, '}': -1, ')': -1}.get(tokens[at], 0)
            at += 1
            if depth == 0:
                break
        return at

    def declare(self, statement, is_hidden):
        if not statement:
            return
        if statement[0] == 'using' and statement[1:2] != ['namespace']:
            name = statement[1] if '=' in statement else statement[-1]
            self.own[name] = ' '.join(statement)
            return
        is_static = 'static' in statement and '::' not in statement
        if not (is_hidden or is_static) or statement[0] in ('using', 'namespace', 'friend'):
            return
        angle = 0
        for i, token in enumerate(statement):
            if token == '<':
                angle += 1
            elif token == '>':
                angle = max(0, angle - 1)
            elif angle == 0 and token in ('(', '{', '=', '[', ',', ':') and i:
                if statement[i - 1][0].isalpha():
                    self.own[statement[i - 1]] = None
                if token in ('(', ':') or (token == '{' and statement[0] in ('struct', 'class', 'enum', 'union')):
                    break
        if statement[-1][0].isalpha():
            self.own[statement[-1]] = None

    def joins(self, batch):
        if self.is_alone or batch.is_alone:
            return False
        return all(how is not None and self.own.get(name, '') == how
                   for name, how in batch.own.items() if name in self.uses)


class Batch:
    def __init__(self, source):
        self.files, self.lines, self.is_alone = [source.path], source.lines, source.is_alone
        self.own = dict(source.own)

    def add(self, source):
        self.files.append(source.path)
        self.lines += source.lines
        self.own.update(source.own)


def main():
    most = int(sys.argv[1])
    batches = []
    for path in sorted(sys.argv[2:]):
        source = Source(Path(path))
        for batch in batches:
            if batch.lines + source.lines <= most and source.joins(batch):
                batch.add(source)
                break
        else:
            batches.append(Batch(source))
    for number, batch in enumerate(batches):
        if len(batch.files) > 1:
            for path in batch.files:
                print(f'{number:03} {path}')


main()
