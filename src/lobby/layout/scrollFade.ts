/** Lets a style sheet fade the top edge of a list, but only once something has scrolled out of it. */

const SCROLLED_FROM_PX = 4;

export function scrollFade(list: HTMLElement): void {
  if (list.dataset.scrollFade) return;
  list.dataset.scrollFade = '1';
  const mark = () => list.classList.toggle('is-scrolled', list.scrollTop > SCROLLED_FROM_PX);
  list.addEventListener('scroll', mark, { passive: true });
}
