"""The logo's files: mark, one-colour mark, mark with name, app icons. Debian: python3-fonttools, fonts-manrope, fonts-noto-cjk, librsvg2-bin, pngquant."""
import subprocess
import tempfile
from pathlib import Path

from fontTools.pens.svgPathPen import SVGPathPen
from fontTools.pens.transformPen import TransformPen
from fontTools.ttLib import TTCollection, TTFont

here = Path(__file__).parent
public = here / '../../../public'
orange, light = '#e5571c', '#ffb13d'


def mark(bowl, sun):
    return f'<path fill="{bowl}" d="M7 10a7 7 0 0 1 14 0v19a5 5 0 0 0 5 5h31a25 25 0 0 1-50 0z"/><circle cx="41" cy="17" r="11" fill="{sun}"/>'


def svg(width, height, body):
    return f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {width:.0f} {height}">{body}</svg>\n'


def outlines(font, text, size, x, y, spacing=0):
    """Text as shapes, so that the logo looks the same without its fonts."""
    scale, glyphs, names, paths = size / font['head'].unitsPerEm, font.getGlyphSet(), font.getBestCmap(), []
    for letter in text:
        glyph = glyphs[names[ord(letter)]]
        pen = SVGPathPen(glyphs, ntos=lambda value: f'{value:.1f}'.rstrip('0').rstrip('.'))
        glyph.draw(TransformPen(pen, (scale, 0, 0, -scale, x, y)))
        paths.append(pen.getCommands())
        x += glyph.width * scale + spacing
    return ''.join(paths), x


latin = TTFont('/usr/share/fonts/truetype/manrope/Manrope-Bold.ttf')
chinese = next(font for font in TTCollection('/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc').fonts if font['name'].getDebugName(1).endswith('SC'))
first, end = outlines(latin, 'Lumaro', 50, 74, 47, -0.6)
second, end = outlines(chinese, '外卖', 43, end + 4, 46.5)
name = mark(orange, light) + f'<path fill="{orange}" d="{first}{second}"/>'

(public / 'logo.svg').write_text(svg(64, 64, mark(orange, light)))
(public / 'logo-mono.svg').write_text(svg(64, 64, mark('#000', '#000').replace(' fill="#000"', '')))
(public / 'wordmark.svg').write_text(svg(end + 1, 64, name))
# The login pages ask for 240 by 70, may cut what is wider, and set it flush with their heading.
scale = 238 / (end - 6)
(here / '../ui/logo.svg').write_text(svg(240, 70, f'<g transform="translate({-6 * scale:.1f} {35 - 31 * scale:.1f}) scale({scale:.3f})">{name}</g>'))


def icon(file, size, corner, scale):
    inset = 32 * (1 - scale)
    body = f'<rect width="64" height="64" rx="{corner}" fill="{orange}"/><g transform="translate({inset + 0.3:.2f} {inset - 0.4:.2f}) scale({scale})">{mark("#fff", "#ffd08a")}</g>'
    with tempfile.NamedTemporaryFile('w', suffix='.svg') as drawing:
        drawing.write(svg(64, 64, body))
        drawing.flush()
        subprocess.run(['rsvg-convert', '-w', str(size), '-h', str(size), drawing.name, '-o', public / file], check=True)
    subprocess.run(['pngquant', '--force', '--ext', '.png', '64', public / file], check=True)


icon('icon-192.png', 192, 14, 0.7)
icon('icon-512.png', 512, 14, 0.7)
icon('icon-maskable.png', 512, 0, 0.56)
