#!/usr/bin/env python3
"""Moves the accessors that protoc writes into a header to the message's own source file.

Usage: slim_header.py NAME.pb.h. Most files include the large schemas, and compiling thousands of small
function bodies would take longer than the rest of the file.
"""
import re
import sys
from pathlib import Path

header = Path(sys.argv[1])
source = header.with_suffix('.cc')
text = header.read_text()
begin = text.index('  #pragma GCC diagnostic push')
end = text.index('  #pragma GCC diagnostic pop')

kept, moved = [], []
definition = None
for line in text[begin:end].splitlines(keepends=True):
    if definition is None and line.startswith(('inline', 'template')):
        definition = moved if line.startswith('inline') else kept
    (kept if definition is None else definition).append(line)
    if line == '}\n':
        definition = None

INLINE = re.compile(r'\binline (PROTOBUF_ALWAYS_INLINE\s+)?')
header.write_text(re.sub(r'\binline PROTOBUF_ALWAYS_INLINE ', '', text[:begin]) + ''.join(kept) + text[end:])
package = re.findall(r'^}  // namespace (\w+)$', text, re.M)[-1]
bodies = INLINE.sub('', ''.join(moved))
END = '// @@protoc_insertion_point(global_scope)'
source.write_text(source.read_text().replace(
    END, f'namespace {package} {{\n{bodies}}}  // namespace {package}\n\n{END}'))
