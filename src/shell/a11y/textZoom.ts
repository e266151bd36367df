/**
 * A phone's "larger text" setting enlarges every text of a web view without telling the page. This measures by how
 * much, and publishes factors with which the style sheets keep labels inside their buttons.
 */
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';

const PROBE = { text: 'MMMMMMMMMM', sizePx: 100, font: '400 100px/1 sans-serif' } as const;
const ZOOM = {
  min: 0.5,
  max: 3,
  /** Closer to 1 than this, in percent, is measuring noise. */
  noisePercent: 3,
  /** Labels may grow this much; beyond it the layout changes. */
  big: 1.15,
} as const;

let appliedFactor = 0;

/** Called once by the start. */
export function watchTextZoom(): void {
  applyTextZoom();
  window.addEventListener('resize', applyTextZoom);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) applyTextZoom();
  });
  void document.fonts?.ready.then(applyTextZoom);
}

/** Some web views enlarge the font size and others only the drawn text, so both are measured. */
export function measureTextZoom(): number {
  try {
    const { widthPx, fontSizePx } = measureProbe();
    const plainWidthPx = unzoomedProbeWidth();
    const widthFactor = widthPx > 0 && plainWidthPx > 0 ? widthPx / plainWidthPx : 1;
    const percent = Math.round(Math.max(fontSizePx / PROBE.sizePx, widthFactor) * 100);
    return Math.abs(percent - 100) > ZOOM.noisePercent ? clamp(percent / 100, ZOOM.min, ZOOM.max) : 1;
  } catch {
    return 1;
  }
}

function measureProbe(): { widthPx: number; fontSizePx: number } {
  const probe = document.createElement('span');
  probe.textContent = PROBE.text;
  probe.style.cssText = `position:fixed;left:-9999px;visibility:hidden;white-space:nowrap;letter-spacing:0;font:${PROBE.font}`;
  document.body.append(probe);
  const widthPx = screenBox(probe).width;
  const fontSizePx = Number.parseFloat(getComputedStyle(probe).fontSize);
  probe.remove();
  return { widthPx, fontSizePx };
}

/** Text on a canvas is never zoomed. */
function unzoomedProbeWidth(): number {
  const context = document.createElement('canvas').getContext('2d');
  if (!context) return 0;
  context.font = PROBE.font;
  return context.measureText(PROBE.text).width;
}

function applyTextZoom(): void {
  const factor = measureTextZoom();
  if (factor === appliedFactor) return;
  appliedFactor = factor;
  const { style, classList } = document.documentElement;
  style.setProperty('--tz', String(factor));
  if (classList.toggle('tz-big', factor > ZOOM.big)) {
    style.setProperty('--tz-text', (ZOOM.big / factor).toFixed(3));
    style.setProperty('--tz-num', (1 / factor).toFixed(3));
  } else {
    style.removeProperty('--tz-text');
    style.removeProperty('--tz-num');
  }
}
