/** The switch of the pole's camera in a race: a button of the HUD and a key. The device remembers it. */
import { elById, setShown } from '@/base/dom/elements';
import { readText, writeText } from '@/base/storage';
import { GAPCAM_CODE, hasGapcam } from '@/cars/look/accessoryCodes';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { isTyping } from '@/player/input/driveKeys';
import { bindingsOf, isPressOf, setActionEnabled } from '@/player/input/keyBindings';
import { keyName } from '@/player/input/keyNames';
import { mediaMatches } from '@/shell/device';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';

registerTexts({
  'gapcam.title': 'Gapcam (tecla {key})',
  'gapcam.on': '<b>Gapcam</b> ligada',
  'gapcam.off': '<b>Gapcam</b> desligada',
  'gapcam.onKey': '<b>Gapcam</b> ligada · tecla {key}',
  'gapcam.offKey': '<b>Gapcam</b> desligada · tecla {key}',
});

const GAPCAM_CAM_KEY = 'corvena.gapcam.cam';
const WITHOUT_KEYBOARD = '(hover: none) and (pointer: coarse)';

export class GapcamUi {
  /** The player wants to see the race from the pole. */
  camOn = readText(GAPCAM_CAM_KEY) === '1';
  private readonly button = elById('btn-gapcam');
  private shown = false;
  private keyLive = false;

  constructor(private readonly game: Game) {
    this.paintButton();
    this.button.addEventListener('click', (event) => {
      event.preventDefault();
      this.toggle();
    });
    addEventListener('keydown', (event) => {
      if (this.shown && !event.repeat && !isTyping(event) && isPressOf('gapcam', event)) this.toggle();
    });
  }

  /** The player owns a pole and has it on the car. */
  get available(): boolean {
    const { account, look } = this.game;
    return look.gc !== undefined && GAPCAM_CODE.test(look.gc) && hasGapcam(account.owned);
  }

  /** In every step; `racing` while the player has a car on the road. */
  frame(racing: boolean): void {
    const { available } = this;
    if (available !== this.keyLive) {
      this.keyLive = available;
      setActionEnabled('gapcam', available);
    }
    const shown = racing && available;
    if (shown === this.shown) return;
    this.shown = shown;
    setShown(this.button, shown);
    const [code] = bindingsOf('gapcam');
    this.button.title = code ? tr('gapcam.title', { key: keyName(code) }) : '';
  }

  toggle(): void {
    if (!this.available) return;
    this.camOn = !this.camOn;
    writeText(GAPCAM_CAM_KEY, this.camOn ? '1' : '0');
    this.paintButton();
    const text = this.camOn ? 'gapcam.on' : 'gapcam.off';
    const [code] = bindingsOf('gapcam');
    const named = code && !mediaMatches(WITHOUT_KEYBOARD);
    showToast(this.game.hud, named ? trHtml(`${text}Key`, { key: keyName(code) }) : trHtml(text));
  }

  private paintButton(): void {
    this.button.classList.toggle('active', this.camOn);
    this.button.ariaPressed = String(this.camOn);
  }
}
