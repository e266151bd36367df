/** The film of the game at the top of the page. It comes late, and never on a connection that should be spared. */
import { afterLoad, savesData, whenIdle } from './visitorDevice';

const VERSION = '11';
const WAIT = { afterLoadMs: 500, idleDeadlineMs: 1500, withoutIdleMs: 300 } as const;

function loadVideo(video: HTMLVideoElement): void {
  if (video.src) return;
  // A phone that is turned later keeps its film.
  const form = innerWidth >= innerHeight ? '16x9' : '9x16';
  video.src = `${video.dataset.src}-${form}.mp4?v=${VERSION}`;
  video.addEventListener('playing', () => video.classList.add('on'), { once: true });
  play(video);
  restOutOfView(video);
}

/** A browser may refuse, to save power for one; then the still picture stays. */
function play(video: HTMLVideoElement): void {
  video.play().catch(() => {});
}

/** Tells at once where the visitor is by now. */
function restOutOfView(video: HTMLVideoElement): void {
  if (!('IntersectionObserver' in globalThis)) return;
  new IntersectionObserver(([{ isIntersecting }]) => {
    if (isIntersecting) play(video);
    else video.pause();
  }).observe(video);
}

export function startHeroVideo(): void {
  const video = document.querySelector<HTMLVideoElement>('#hero-video');
  if (!video || savesData()) return;
  const load = () => whenIdle(() => loadVideo(video), WAIT.idleDeadlineMs, WAIT.withoutIdleMs);
  afterLoad(() => setTimeout(load, WAIT.afterLoadMs));
}
