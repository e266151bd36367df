/** What the shop says beside a price, and the garage too when it sells what is on the car. */
import { registerTexts } from '@/shell/text/texts';

registerTexts({
  'loja.buying': 'Comprando…',
  'loja.buyFail': 'Não foi possível comprar agora.',
  'loja.loginToBuy': 'Entrar para comprar',
  'loja.orAmt': 'ou {amt}',
  'loja.need': 'faltam {qty}',
  'loja.goldByPlaying': 'ouro você ganha jogando',
});
