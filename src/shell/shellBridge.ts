/** The way to the native plugins of the phone apps. A shell puts its bridge on the page before any script runs. */

interface ShellBridge {
  call(plugin: string, method: string, args: object): Promise<unknown>;
  hasPlugin(plugin: string): boolean;
  /** Answers how to stop listening. */
  listen(plugin: string, event: string, onEvent: (data: unknown) => void): () => void;
}

export type PluginReply = { ok: true; answer: unknown } | { ok: false; error: unknown };

function bridge(): Partial<ShellBridge> {
  return (globalThis as { corvenaShell?: Partial<ShellBridge> }).corvenaShell ?? {};
}

export function hasShellBridge(): boolean {
  return typeof bridge().call === 'function';
}

/** An older app may lack a plugin that a newer page knows. */
export function hasPlugin(plugin: string): boolean {
  try {
    return hasShellBridge() && bridge().hasPlugin?.(plugin) === true;
  } catch {
    return false;
  }
}

export async function callPlugin(plugin: string, method: string, args: object): Promise<PluginReply> {
  if (!hasShellBridge()) return { ok: false, error: 'no shell' };
  try {
    return { ok: true, answer: await bridge().call?.(plugin, method, args) };
  } catch (error) {
    return { ok: false, error };
  }
}

/** Answers how to stop listening. An older app may not tell of this event. */
export function onPluginEvent(plugin: string, event: string, onEvent: (data: unknown) => void): () => void {
  try {
    return bridge().listen?.(plugin, event, onEvent) ?? (() => {});
  } catch {
    return () => {};
  }
}
