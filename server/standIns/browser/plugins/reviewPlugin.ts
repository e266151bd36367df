// The store apps' plugin for the rating sheet. A note stands where the store's own sheet would.
const SHOWN_MS = 4000;

export const CorvenaReview = {
  request() {
    const sheet = Object.assign(document.createElement('p'), {
      id: 'stand-in-review',
      textContent: '★★★★★ The store would ask for a rating now.',
      style: 'position:fixed;inset:auto 0 0;z-index:999;padding:16px;background:#fff;color:#000;text-align:center',
    });
    document.body.append(sheet);
    setTimeout(() => sheet.remove(), SHOWN_MS);
    return { asked: true };
  },
};
