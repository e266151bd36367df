/** What the start says when it cannot go on. */
import { registerTexts } from '@/shell/text/texts';

registerTexts({
  'boot.fatalPage': 'Erro ao carregar a página.',
  'boot.fatalInApp':
    'Não foi possível iniciar o jogo aqui. Toque em ⋯ (canto da tela) → "Abrir no navegador" para jogar no Chrome.',
  'boot.fatalGl': 'Não foi possível iniciar o jogo. Verifique se o navegador suporta WebGL.',
});
