// The iPhone app's plugin for links of its own scheme. `&link=corvena://…` in the shell's address is the link that
// opened the app, and `corvenaShell.openLink(…)` is one that arrives later.
let waiting = new URLSearchParams(location.search).get('link');

export const CorvenaDeepLink = {
  take() {
    const url = waiting;
    waiting = null;
    return { url };
  },
};

export function openLink(url: string): void {
  waiting = url;
  dispatchEvent(new Event('corvenaLink'));
}
