/** The words of the play guide (`pg`) and the escape guide (`eg`): a lead (`l`) and a paragraph (`h`) for each item. */
import { registerTexts } from '@/shell/text/texts';

// Each number in these sentences is a placeholder in braces, so a text stays right when the game's
// figures change. `half`, `secs`, `third`, `piece` and `heli` are no items of a guide but
// fragments worded to fit inside a sentence. `secs` has its noun in the singular, which suits
// values below two. `heli` opens with a space because `{heli}` follows "reforço" directly: with
// 70, 95, 20 and 20 the line reads "dura de 70 a 95 segundos, mais 20 quando chega reforço e mais
// 20 com o helicóptero", and with an empty `heli` it ends cleanly at "reforço."
registerTexts({
  'dica.gotIt': 'Entendi',

  'dica.pg.title': 'Dicas para jogar melhor',
  'dica.pg.l1': 'Raspão enche o nitro',
  'dica.pg.h1':
    'Passe do lado de um carro a menos de {d} m dele, pelo menos {kmh} km/h mais rápido: conta quando você termina de passar. Cada raspão enche {p1}% do nitro, {p2}% com o farol apagado.',
  'dica.pg.l2': 'Emende os raspões',
  'dica.pg.h2':
    'Outro raspão em até {s} segundos vira combo, e o nitro não para de encher. Raspões e combos também contam para as {m} missões do dia.',
  'dica.pg.l3': 'Nitro com pista aberta',
  'dica.pg.h3':
    'O nitro dá até {kmh} km/h a mais, e a garrafa cheia dura uns {s} segundos. Use quando enxergar uma faixa livre lá na frente.',
  'dica.pg.l4': 'Pegue o vácuo',
  'dica.pg.h4':
    'Fique {tempo} bem atrás de outro piloto, a até {d} m dele: seu carro é puxado e o nitro enche sozinho. Se frear, o vácuo se perde.',
  'dica.pg.half': 'meio segundo',
  'dica.pg.secs': '{n} segundo',
  'dica.pg.l5': 'Curva: não cole no muro',
  'dica.pg.h5':
    'A curva empurra o carro para fora. Numa curva forte, raspar o muro por {s1} s vira batida; nas mais fechadas, bastam {s2} s. Entre por dentro.',
  'dica.pg.l6': 'Leia o trânsito',
  'dica.pg.h6':
    'Caminhão só anda nas {n} faixas da direita. Quem vai trocar de faixa dá seta pelo menos {s} segundo antes: olhe longe, e não para o seu carro.',
  'dica.pg.l7': 'Pista livre e Continuar',
  'dica.pg.h7':
    'Na Pista livre, quem bate volta na hora e fica {s} segundos sem poder bater. Sozinho e com conta, dá para pagar e continuar até {n} vezes por corrida.',
  'dica.pg.l8': 'Desafio do dia',
  'dica.pg.h8':
    'A pista e o trânsito são os mesmos o dia inteiro: decore e tente de novo. Vale a sua melhor corrida, e os {n} primeiros ganham prêmio.',
  'dica.pg.l9': 'Polícia na cola',
  'dica.pg.h9': 'Encostar na viatura não é batida. O perigo é ficar lento do lado dela.',
  'dica.pg.police': 'Como fugir da polícia',
  'dica.pg.tutorial': 'Repetir tutorial',

  'dica.eg.title': 'Como fugir da polícia',
  'dica.eg.l1': 'Não fique lento perto dela',
  'dica.eg.h1':
    'Com a viatura colada, andar abaixo de {lo} km/h (até {hi} km/h mais adiante na corrida) enche a barra de prisão em {s} segundos. Cada encostada nela enche {parte} da barra.',
  'dica.eg.third': 'quase um terço',
  'dica.eg.piece': 'um pedaço',
  'dica.eg.l2': 'Abra distância',
  'dica.eg.h2':
    'Deixe a polícia a mais de {d} m por {s} segundos, ou a {d2} m de uma vez, e ela perde você. Nos primeiros {g} segundos de cada viatura ainda não dá.',
  'dica.eg.l3': 'Nitro e raspões',
  'dica.eg.h3':
    'A viatura também tem nitro, mas o dela acaba em uns {s} segundos. Recarregue o seu com raspões e acelere quando ela ficar sem.',
  'dica.eg.l4': 'Ou aguente até o fim',
  'dica.eg.h4':
    'A perseguição dura de {min} a {max} segundos, mais {extra} quando chega reforço{heli}. Aguentou, escapou e ganhou nitro.',
  'dica.eg.heli': ' e mais {s} com o helicóptero',
  'dica.eg.l5': 'Helicóptero? Entre num túnel',
  'dica.eg.h5': 'Do holofote não se foge na velocidade. Dentro de um túnel ele perde você de vista.',
  'dica.eg.l6': 'Farol apagado',
  'dica.eg.h6':
    'No escuro, a polícia só nota você de bem perto. Passe com uma faixa vazia entre vocês e a perseguição nem começa.',
  'dica.eg.l7': 'No modo Perseguição',
  'dica.eg.h7':
    'Lá não dá para despistar. Bateu uma vez, a viatura encosta por {s} segundos; bater de novo nesse tempo é prisão.',
});
