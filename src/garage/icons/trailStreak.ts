/** A trail's icon: a streak in its colours. It is as wide as its place makes it. */
import { html } from '@/base/dom/html';
import './trailStreak.lazy.css';

export const TRAIL_FILLS: Readonly<Record<string, string>> = {
  neon: '#a040ff',
  blueflame: '#2a7dff, #bfe6ff',
  goldspark: '#b8791a, #ffe08a',
  ghost: '#5d7685, #d8f6ff',
  redbolt: '#ff1424, #ffb3b8',
  heat: '#7a3512, #ff9a3c',
  glitch: '#00f0ff 45%, #ff2bd6 45% 70%, #3dff6a 70%',
  rainbow: '#ff3d3d, #ffd23f, #3dff6a, #33ccff, #a040ff',
  rks1_chall: '#3a1a8c, #f3c552',
  sakura: '#f08db2, #fff4f8',
  storm: '#1f63d6, #e6f4ff',
  smoke: '#ff6fb5, #7fd6f0, #ffd23f',
  lightwall: '#00c8ff, #fff',
  toxic: '#3c9a0c, #b6ff3a',
};

export const trailStreak = (id: string) =>
  html`<i class="streak" style="--c:linear-gradient(90deg, #0000, ${TRAIL_FILLS[id]})"></i>`;
