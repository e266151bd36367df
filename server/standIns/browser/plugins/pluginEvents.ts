// What the pretend plugins tell the game by themselves.
const target = new EventTarget();

export function tell(plugin: string, event: string, detail: object = {}): void {
  target.dispatchEvent(new CustomEvent(`${plugin}.${event}`, { detail }));
}

/** Answers how to stop listening. */
export function listen(plugin: string, event: string, onEvent: (data: unknown) => void): () => void {
  const hear = (heard: Event) => onEvent((heard as CustomEvent).detail);
  target.addEventListener(`${plugin}.${event}`, hear);
  return () => target.removeEventListener(`${plugin}.${event}`, hear);
}
