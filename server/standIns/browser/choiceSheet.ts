// A sheet of the pretend phone, on which the player chooses. The button of a value has the id `stand-in-<value>`.

/** "cancel" when it is closed without a choice. */
export function choose(id: string, title: string, text: string, choices: Record<string, string>): Promise<string> {
  const sheet = Object.assign(document.createElement('dialog'), { id, translate: false });
  sheet.style.cssText =
    'padding: 20px; border: 0; border-radius: 12px; background: #fff; color: #111; font: 16px system-ui';
  const form = Object.assign(document.createElement('form'), { method: 'dialog' });
  form.style.cssText = 'display: grid; gap: 12px; color-scheme: light';
  form.append(
    Object.assign(document.createElement('b'), { textContent: `${title} (stand-in)` }),
    Object.assign(document.createElement('span'), { textContent: text }),
    ...Object.entries(choices).map(([value, label]) => {
      const button = Object.assign(document.createElement('button'), {
        id: `stand-in-${value}`,
        value,
        textContent: label,
      });
      button.style.cssText = 'all: revert; padding: 10px';
      return button;
    }),
  );
  sheet.append(form);
  document.body.append(sheet);
  sheet.showModal();
  return new Promise((resolve) => {
    sheet.addEventListener('close', () => {
      sheet.remove();
      resolve(sheet.returnValue || 'cancel');
    });
  });
}
