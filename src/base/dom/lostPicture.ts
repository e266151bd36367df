/** What was drawn by the GPU does not last: a phone may throw it away while nobody sees the page. */

/** For a canvas that is only drawn when something on it has changed. Answers how to stop listening. */
export function onLostPicture(canvas: HTMLCanvasElement, redraw: () => void): () => void {
  const onVisible = (): void => {
    if (!document.hidden) redraw();
  };
  canvas.addEventListener('webglcontextrestored', redraw);
  document.addEventListener('visibilitychange', onVisible);
  return () => {
    canvas.removeEventListener('webglcontextrestored', redraw);
    document.removeEventListener('visibilitychange', onVisible);
  };
}
