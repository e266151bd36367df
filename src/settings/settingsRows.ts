/**
 * Everything on the settings screen, tab by tab, in the order in which it is seen. A new setting is a field in
 * `shell/settings/settingsFields`, a row here and, if the game has to do something at once, a line in `flow/applySetting`.
 */
import { repeatTutorial } from '@/coach/film/onboardingBindings';
import { COCKPIT_ROWS } from '@/cockpit/cockpitSettingRows';
import { engagement } from '@/core/engagement';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { particleLevel } from '@/render/effects/particles';
import { tierSaturation } from '@/render/quality/gfxOptions';
import { REPLAY_GROUP } from '@/replay/screen/replaySettings';
import { switchOn } from '@/shell/launch/launchSwitches';
import { mountLanguageGroup } from '@/shell/text/languageGroup';
import { isIosAudioShell } from '@/sound/audioSession';
import { previewVolume } from '@/sound/mixPreviews';
import { mountMyTracks } from '@/sound/music/myTracksUi';
import { switchMutesGame } from '@/sound/silentSwitchTip';
import { CAMERA_BLOCK } from './camera/cameraBlock';
import { NITRO_COLOR_ROWS } from './colours/nitroColorRow';
import { UI_COLOUR_GROUP } from './colours/uiColourPicker';
import { EDIT_CONTROLS_ROW } from './controls/editorRow';
import { KEYS_BLOCK } from './controls/keysPane';
import { STEER_FEEL_SECTION, TOUCH_WHEEL_SECTION } from './controls/steerPreviews';
import { HUD_PROFILE_ROW } from './hudProfiles';
import { PAD_GROUP } from './pad/padGroup';
import { A11Y_ROWS, A11Y_TAB } from './panes/accessibilityPane';
import { AMBIENCE_TAB } from './panes/ambientePane';
import { FPS_ROWS } from './panes/fpsSetting';
import { GFX_OPTION_ROWS, PERFORMANCE_GROUP, QUALITY_ROW } from './panes/gfxPane';
import { MIX_RESET_ROW, mixSlider } from './panes/mixRows';
import { AI_ROW, radioWarning, STYLE_ROW, WATCH_ROW } from './panes/onlineSettingRows';
import { PUSH_BLOCK } from './panes/pushBlock';
import { HUD_ROWS, NAME_TAG_ROWS } from './panes/quickRows';
import { REGION_ROW } from './panes/regionRow';
import { TAG_PREVIEW } from './panes/tagPreview';
import { action, block, choice, fold, ON_OFF, slider, type Tab } from './rows/rowKinds';
import { testExhaust } from './settingsEntry';

/**
 * The same two values as `ON_OFF`, with labels that agree with a feminine noun: "Música" and
 * "Assistência" are "Ligada", while "Som" is "Ligado". Only the words may differ. A row that
 * switches a boolean is matched to its buttons by the values 'on' and 'off', so a renamed value
 * would leave the row with no button for its state. `as const` keeps each pair a tuple of exact
 * strings rather than an array of any strings.
 */
const ON_OFF_FEMININE = [
  ['on', 'Ligada'],
  ['off', 'Desligada'],
] as const;

/**
 * Locks the volume slider while the sound is off. It takes the game and reads the record at each
 * call, because the rows are built once, when the module loads, and a plain boolean here would
 * stay at the value of that moment. With `sound` false it answers true and the slider is locked;
 * with `sound` true it is free. The rows for music are not tied to it, so a player can still set
 * the music volume with the sound off.
 */
const silent = ({ settings }: Game): boolean => !settings.sound;
/**
 * Shared by the three rows that lose their meaning while the player listens to an app of their
 * own: the game's music, its volume, and what to do with music from other apps. With `myMusic` on
 * all three are locked, and with it off they are free again. The predicate only reads the record,
 * so the choice made in each of those rows is not touched by the locking. The general volume does
 * not use it, since the other sounds of the game go on.
 */
const hearsOwnMusic = ({ settings }: Game): boolean => settings.myMusic;

// biome-ignore format: a row reads better with its options on one line
export const SETTINGS_TABS: readonly Tab[] = [
  {
    id: 'graficos',
    label: 'Gráficos',
    left: [
      { title: 'Imagem', rows: [
        choice('orientacao', 'Orientação da tela', [['h', 'Horizontal'], ['v', 'Vertical']], {
          id: 'set-orient', shown: ({ settingsUi }) => settingsUi.shellTurns === 'orientation' }),
        QUALITY_ROW,
        choice('lightFx', 'Efeitos de luz', [['normal', 'Normal'], ['soft', 'Suave'], ['none', 'Desligado']], {
          desc: 'Brilhos, poças de luz e clarões. Suave corta tudo pela metade.' }),
        choice('particles', 'Partículas', [['high', 'Alto'], ['medium', 'Médio'], ['low', 'Baixo']], {
          desc: 'Faíscas, fumaça, chuva e neve.', get: particleLevel }),
        choice('trails', 'Rastros', [['all', 'Todos'], ['mine', 'Só o meu'], ['none', 'Nenhum']], {
          desc: 'Os efeitos que os carros deixam na pista.' }),
        choice('othersHeli', 'Helicóptero dos outros', ON_OFF, {
          desc: 'No online, o helicóptero que a polícia manda atrás dos outros.' }),
        choice('othersFade', 'Transparência dos outros pilotos', [['100', 'Normal'], ['75', '75%'], ['50', '50%'], ['25', '25%']], {
          desc: 'No online, os carros que ficam na sua frente.' }),
        slider('saturation', 'Saturação', {
          full: 1, range: [50, 200, 5], standard: () => tierSaturation() * 100, resets: true }),
      ] },
    ],
    right: [PERFORMANCE_GROUP],
  },
  AMBIENCE_TAB,
  {
    id: 'camera',
    label: 'Câmera',
    left: [
      { title: 'Câmera', rows: [
        choice('camView', 'Posição', [['far', 'Alta'], ['near', 'Perto'], ['bumper', 'Para-choque'], ['pc', 'Visão do PC']]),
        ...COCKPIT_ROWS,
        choice('leaderCam', 'Mostrar o piloto da frente', ON_OFF, {
          desc: 'No online, a câmera abre para mostrar quem passou você.' }),
      ] },
      { id: 'cam-speedfx', title: 'Efeitos de velocidade', rows: [
        A11Y_ROWS.calmNote,
        choice('camera', 'Agressividade', [['soft', 'Suave'], ['normal', 'Normal'], ['aggressive', 'Agressiva']], {
          desc: 'Quanto a câmera abre, recua, inclina e treme com a velocidade.' }),
        A11Y_ROWS.speedLines,
        ...GFX_OPTION_ROWS.camera,
      ] },
    ],
    right: [CAMERA_BLOCK],
  },
  {
    id: 'hud',
    label: 'HUD',
    left: [
      { title: 'Tela da corrida', rows: [
        HUD_PROFILE_ROW,
        HUD_ROWS.avisos,
        fold('Ajustar item por item', [
          choice('hudStyle', 'Estilo dos avisos', [['default', 'Texto'], ['simple', 'Ícones']]),
          choice('raceAlerts', 'Quais avisos aparecem', [['all', 'Todos'], ['key', 'Só os importantes'], ['min', 'Mínimo']], {
            desc: 'Só os importantes tira trechos, dicas e avisos repetidos. Mínimo deixa só a polícia muito perto e a chegada.' }),
          A11Y_ROWS.simpleHud,
        ]),
        HUD_ROWS.distCounter,
        HUD_ROWS.distUnit,
        choice('recMode', 'Tela limpa', ON_OFF, {
          desc: 'Esconde o HUD e os botões para gravar vídeo. Os controles continuam funcionando.' }),
      ] },
      { title: 'Aparência', rows: [
        slider('hudOpacity', 'Opacidade do HUD', { standard: () => 100, resets: true }),
        slider('hudScale', 'Tamanho do HUD', { range: [60, 130, 5], standard: () => 100, resets: true }),
        A11Y_ROWS.bigHud,
      ] },
      { title: 'Tagname', rows: [TAG_PREVIEW, ...NAME_TAG_ROWS] },
    ],
    right: [
      { title: 'Indicadores e dicas', rows: [
        HUD_ROWS.detector,
        choice('tips', 'Dicas do jogo', [['on', 'Ligadas'], ['off', 'Desligadas']], {
          desc: 'Cada dica aparece uma vez só. Religar mostra todas de novo.' }),
        ...FPS_ROWS,
      ] },
      { title: 'Online', rows: [
        choice('raceBoard', 'Mostrar placar da corrida no online', ON_OFF),
        choice('mpBoard', 'Classificação na corrida', [['compact', 'Compacta'], ['hidden', 'Escondida']], {
          // The standings can only be picked while the board itself is on: `raceBoard` false gives
          // `!false`, which is true, and the row is locked. It is `disabled` and not `shown`, so
          // the row keeps its place under the switch that governs it and the player can see what
          // would come back. The predicate looks at `raceBoard` alone. A HUD profile also writes
          // `mpBoard`, so the value can change by a way other than these two buttons.
          disabled: ({ settings }) => !settings.raceBoard }),
        AI_ROW,
        WATCH_ROW,
        STYLE_ROW,
        choice('roomChat', 'Chat na partida', ON_OFF),
      ] },
    ],
  },
  {
    id: 'controles',
    label: 'Controles',
    left: [
      { title: 'Pilotagem', rows: [
        choice('accel', 'Aceleração', [['manual', 'Manual'], ['auto', 'Automática']], {
          desc: 'Na automática o carro acelera sozinho e você só desvia e freia.' }),
        A11Y_ROWS.nitroToggle,
        choice('gearbox', 'Câmbio', [['auto', 'Automático'], ['manual', 'Manual']], {
          id: 'set-cambio', shown: () => switchOn('cambio'), desc: 'No manual, você troca as marchas.' }),
        choice('gearHint', 'Dica de troca', ON_OFF_FEMININE, {
          // `shown` is a function because launch switches can change after this module has loaded;
          // calling `switchOn` directly in the table would freeze the first answer. The three gear
          // rows, `gearbox`, `gearHint` and `gearBtns`, ask for the same switch and so come and go
          // together. A further row about gears needs the same condition, or it would be seen
          // alone when the switch is off. The predicate does not look at `gearbox`, so the hint
          // can be set before the player turns to manual.
          shown: () => switchOn('cambio'), desc: 'No câmbio manual, mostra a hora certa de trocar.' }),
        choice('gearBtns', 'Botões ▲▼ na tela', [['on', 'Ligados'], ['off', 'Desligados']], { shown: () => switchOn('cambio') }),
        choice('steer', 'Direção', [['buttons', 'Botões'], ['wheel', 'Volante'], ['drag', 'Arrastar'], ['tilt', 'Inclinar']], {
          desc: 'Como você vira o carro na tela de toque.' }),
        TOUCH_WHEEL_SECTION,
        choice('steerAssist', 'Assistência de direção', ON_OFF_FEMININE, {
          desc: 'Suaviza a direção quando você vira para cima de um carro ao lado.' }),
        STEER_FEEL_SECTION,
      ] },
      KEYS_BLOCK,
    ],
    right: [
      { title: 'Botões na tela', rows: [
        choice('hudSize', 'Tamanho dos botões', [['small', 'Pequeno'], ['normal', 'Normal'], ['large', 'Grande']]),
        choice('hudSide', 'Lado dos controles', [['normal', 'Normal'], ['swap', 'Invertido']], {
          desc: 'Invertido troca a direção e os pedais de lado.' }),
        choice('touchAutoHide', 'Esconder botões de toque com controle', [['on', 'Automático'], ['off', 'Nunca']]),
        choice('rotateFree', 'Girar a tela mesmo com a rotação travada', ON_OFF, {
          id: 'set-girar', shown: ({ settingsUi }) => settingsUi.shellTurns === 'rotation' }),
        choice('hornButton', 'Botão de buzina', ON_OFF, { shown: () => switchOn('enfeites') }),
        choice('hazardButton', 'Botão de pisca-alerta', ON_OFF, { shown: () => switchOn('enfeites') }),
        EDIT_CONTROLS_ROW,
      ] },
      { title: 'Vibração', rows: [A11Y_ROWS.vibration] },
      PAD_GROUP,
    ],
  },
  {
    id: 'som',
    label: 'Som',
    left: [
      { title: 'Som e música', rows: [
        choice('sound', 'Som', ON_OFF),
        slider('volume', 'Volume', { full: 1, disabled: silent, release: ({ audio }) => previewVolume(audio) }),
        choice('policeRadio', 'Rádio da polícia', ON_OFF),
        choice('cabinMuffle', 'Abafar o som na câmera interna', ON_OFF),
        choice('music', 'Música', ON_OFF_FEMININE, { disabled: hearsOwnMusic }),
        choice('myMusic', 'Ouvir minha música', ON_OFF, {
          desc: 'A trilha do jogo fica quieta e o seu app de música continua tocando.',
          // Answers a dotted text key, not the words that the player reads, and asks
          // `switchMutesGame` anew at each call, so the note is not fixed at load. A key put here
          // needs its text: the screen test searches each pane for a key standing bare between two
          // tags and fails if it finds one. `desc` above it is fixed and says what the option
          // does, while the note depends on the device at that moment.
          note: () => (switchMutesGame() ? 'conta.silentNote' : '') }),
        slider('musicVolume', 'Volume da música', { full: 1, disabled: hearsOwnMusic }),
        block('set-my-tracks', (root, { music, hud }) => void mountMyTracks(root, music, (text) => showToast(hud, text))),
        choice('mixMusic', 'Música de outros apps', [['on', 'Tocar junto'], ['off', 'Pausar']], {
          // The two conditions answer different questions. `shown` decides whether the row exists
          // on this device at all: inside the iOS audio shell `isIosAudioShell()` is true, the
          // negation gives false, and the row is hidden whatever the player has set. `disabled`
          // matters only where the row is seen, and locks it while `myMusic` is on, in step with
          // the music switch and the music volume. The buttons carry 'on' and 'off' like a plain
          // switch, and only their labels speak of playing together and pausing.
          shown: () => !isIosAudioShell(), disabled: hearsOwnMusic }),
        choice('hearHorns', 'Ouvir buzinas dos outros', ON_OFF, { shown: () => switchOn('enfeites') }),
      ] },
      { title: 'Chat de voz', rows: [
        choice('voiceHear', 'Ouvir chat de voz', ON_OFF),
        choice('voice', 'Meu microfone no chat de voz', ON_OFF),
        choice('voiceDenoise', 'Redução de ruído', [['normal', 'Normal'], ['forte', 'Forte']]),
        slider('voiceVolume', 'Volume da voz dos outros', { full: 1 }),
      ] },
      { title: 'Rádio', rows: [
        choice('radioHear', 'Ouvir rádio', ON_OFF),
        choice('radioTalk', 'Falar no rádio', ON_OFF, { desc: radioWarning }),
        choice('radioBeep', 'Bip do rádio', [['normal', 'Normal'], ['soft', 'Suave'], ['off', 'Desligado']]),
      ] },
    ],
    right: [
      { title: 'Volume por som', rows: [
        mixSlider('engine', 'Motor'),
        mixSlider('turbo', 'Turbo / filtro'),
        mixSlider('exhaust', 'Escapamento'),
        mixSlider('nitro', 'Nitro'),
        mixSlider('others', 'Outros carros'),
        mixSlider('ambient', 'Ambiente'),
        mixSlider('fx', 'Efeitos'),
        mixSlider('tires', 'Pneus'),
        MIX_RESET_ROW,
      ] },
    ],
  },
  {
    id: 'carro',
    label: 'Carro',
    left: [
      { title: 'Escapamento', rows: [
        choice('threeStep', '3-step na largada', ON_OFF, { desc: 'Na contagem, o motor bate no limitador e cospe fogo.' }),
        choice('pops', 'Pops & bangs', [['off', 'Desligado'], ['soft', 'Leve'], ['hard', 'Agressivo']], {
          desc: 'Os estouros quando você tira o pé.' }),
        choice('liftFlames', 'Chamas ao tirar o pé', ON_OFF),
        choice('shiftPops', 'Som da troca de marcha', ON_OFF),
        choice('othersCars', 'Som dos outros carros', ON_OFF, { id: 'set-others-cars', shown: () => switchOn('escape2') }),
        slider('othersCarsVol', 'Volume dos outros carros', {
          // Depends on two settings, since the other cars are heard only with the sound on and
          // their own switch on. With `sound` true and `othersCars` true it is `false || false`,
          // and the slider is free; with either of them off one side is true, and it is locked.
          // The launch switch is the same as in the row above, so the slider is not left on the
          // screen without the switch that governs it. `silent` would cover only the first half of
          // this condition.
          shown: () => switchOn('escape2'), disabled: ({ settings }) => !settings.sound || !settings.othersCars }),
        choice('turbo', 'Turbo', [['real', 'Stututu real'], ['ks', 'Filtro KS'], ['cone', 'Filtro Cônico'], ['off', 'Desligado']]),
        action(
          { desc: 'Uma acelerada para ver e ouvir como ficou.', shown: ({ settingsUi }) => settingsUi.settingsFrom === 'menu' },
          { id: 'btn-test-exhaust', label: 'Testar escapamento', press: testExhaust }),
      ] },
    ],
    right: [
      { title: 'Nitro', rows: [
        choice('nitroFlames', 'Fogo do nitro', ON_OFF),
        ...NITRO_COLOR_ROWS,
      ] },
    ],
  },
  {
    id: 'jogo',
    label: 'cfg.tabGeneral',
    left: [
      block('set-language', (root, game) =>
        void mountLanguageGroup(root, () => (game.state === 'paused' ? 'Race' : engagement(game) && 'Room'))),
      UI_COLOUR_GROUP,
      { id: 'lobby-scene-group', title: 'Menu', shown: () => switchOn('cerco'), rows: [
        choice('lobbyScene', 'Cenário do menu', [['auto', 'Automático'], ['chase', 'Perseguição'], ['cerco', 'Cerco no posto'], ['alt', 'Alternar ao entrar']], {
          desc: 'O que passa atrás dos botões do menu. No automático, o jogo escolhe pelo seu aparelho.' }),
      ] },
      { title: 'Comunidade', rows: [
        choice('zoeira', 'Zoeiras da equipe', ON_OFF),
        choice('menuChat', 'Prévia do chat no menu', [['on', 'Ligada'], ['off', 'Desligada']]),
      ] },
    ],
    right: [
      { title: 'Tutorial', rows: [
        action({ label: 'A primeira noite', desc: 'O filme e as lições da primeira corrida. Não vale recorde.' },
          { id: 'set-tutorial', label: 'Repetir tutorial', press: repeatTutorial }),
      ] },
      { title: 'Online', rows: [REGION_ROW] },
      REPLAY_GROUP,
      PUSH_BLOCK,
    ],
  },
  A11Y_TAB,
];
