/** The editor's words, and its tool bar over an empty stage. */
import { html, type Markup } from '@/base/dom/html';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';

// Runs when the module loads, so the texts exist before `editorMarkup` asks for them. The names in
// braces are filled from the object given to `tr`, and must match its keys: `nome` for a control's
// label, `o` for the orientation and `a` for the acceleration.
registerTexts({
  'ctl.ed.hide': 'Ocultar',
  'ctl.ed.show': 'Mostrar',
  'ctl.ed.hint': 'Arraste um botão para mudar o lugar. Tamanho: pinça com dois dedos, a alça no canto ou a barra.',
  'ctl.ed.btnSize': 'Tamanho do botão',
  'ctl.ed.sizeOf': 'Tamanho · {nome}',
  'ctl.ed.allSize': 'Tamanho geral',
  'ctl.ed.opacity': 'Opacidade',
  'ctl.ed.mirror': 'Canhoto (espelhar)',
  'ctl.ed.cancel': 'Cancelar',
  'ctl.ed.save': 'Salvar',
  'ctl.ed.tooBig': 'Maior que isso não cabe nesta tela.',
  'ctl.ed.gTop': 'Velocidade e distância',
  'ctl.ed.gPause': 'Pausa',
  'ctl.ed.gMusic': 'Música',
  'ctl.ed.chip': '{o} · {a}',
  'ctl.ed.portrait': 'Em pé',
  'ctl.ed.landscape': 'Deitado',
  'ctl.ed.portraitL': 'em pé',
  'ctl.ed.landscapeL': 'deitado',
  'ctl.ed.manual': 'manual',
  'ctl.ed.auto': 'automática',
  'ctl.ed.chipTitle': 'Layout do celular {o} com aceleração {a}',
  'ctl.ed.wasReset': 'Voltou ao padrão. Toque em Salvar para confirmar.',
  'ctl.ed.noRoom': 'Sem espaço ali: os botões não podem ficar um em cima do outro.',
  'ctl.ed.apart': 'Afaste os botões marcados em vermelho antes de salvar.',
});

/**
 * Also a part of the element ids: 'size' leads to `ctl-ed-size`, `ctl-ed-size-label` and
 * `ctl-ed-size-value`. A new name needs a row in the markup and a handler in `listenToBar`.
 */
export type EditorSlider = 'size' | 'scale' | 'opacity';

/**
 * `min` and `max` are percentages, and `paintSlider` reads them back from the input to work out
 * the fill. The input must stay a direct child of the label, since the `disabled` class is put on
 * its parent.
 */
function sliderRow(name: EditorSlider, label: TextKey, min: number, max: number): Markup {
  return html`<label class="ctl-ed-row" for="ctl-ed-${name}">
    <span id="ctl-ed-${name}-label">${tr(label)}</span><output id="ctl-ed-${name}-value" aria-hidden="true"></output>
    <input type="range" id="ctl-ed-${name}" min="${min}" max="${max}" step="5">
  </label>`;
}

/**
 * The bar is a sibling of the stage, not a child, so pressing a slider or a button does not start
 * a gesture. The stage stays empty until `load` fills it with outlines and copies. The root's id
 * is what `open` looks for to avoid a second editor. The size row's 50 to 200 matches the 0.5 to 2
 * that `setSize` allows.
 */
export function editorMarkup(): Markup {
  return html`<div class="support hidden" id="ctl-editor" role="dialog" aria-modal="true" aria-labelledby="ctl-ed-title">
    <svg class="ctl-ed-road" viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden="true">
      <path d="M48.5 30h3L125 100H-25z" />
      <path class="dashes" d="M49.3 30 14 100h1.6zM50 30l-.6 70h1.2zM50.7 30 86 100h-1.6z" />
      <path class="gaps" d="M47.2 32h5.6l1.5 1.5h-8.6zM44 35h12l3 3H41zM37 42h26l6 6H31zM24 55h52l11 11H13zM0 80h100v14H0z" />
      <path class="edge" d="M48.5 30h.1L-20 100h-2zM51.5 30h-.1L120 100h2z" />
    </svg>
    <div id="ctl-ed-stage"></div>
    <div class="panel" id="ctl-ed-bar">
      <header>
        <h2 id="ctl-ed-title">${tr('ctl.ed.title')}</h2>
        <span class="kicker" id="ctl-ed-chip"></span>
        <button type="button" class="cv-sec" id="ctl-ed-toggle" aria-expanded="true">${tr('ctl.ed.hide')}</button>
      </header>
      <p id="ctl-ed-hint">${tr('ctl.ed.hint')}</p>
      <div class="ctl-ed-rows">
        ${sliderRow('size', 'ctl.ed.btnSize', 50, 200)} ${sliderRow('scale', 'ctl.ed.allSize', 70, 140)}
        ${sliderRow('opacity', 'ctl.ed.opacity', 0, 100)}
      </div>
      <p id="ctl-ed-warn" role="status"></p>
      <div class="acts">
        <button type="button" class="btn" id="ctl-ed-mirror">${tr('ctl.ed.mirror')}</button>
        <button type="button" class="btn" id="ctl-ed-reset">${tr('cfg.reset')}</button>
        <button type="button" class="ghost" id="ctl-ed-cancel">${tr('ctl.ed.cancel')}</button>
        <button type="button" class="primary" id="ctl-ed-save">${tr('ctl.ed.save')}</button>
      </div>
    </div>
  </div>`;
}
