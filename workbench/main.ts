// The workbench's entry: shows the scene that the address names, or lists them all. Every scene is a dynamic import
// of its own, so a broken one stops no other.
import '@/shell/look/fonts.css';
import { offeredFiles } from './remote';
import { type Scene, SceneParams } from './scene';

const FILES = import.meta.glob<Scene>('./scenes/**/*.ts', { import: 'default' });
/** The folders are for whoever looks for a scene; its name is the file's alone. */
const SCENES = new Map(Object.entries(FILES).map(([path, load]) => [path.slice(path.lastIndexOf('/') + 1, -3), load]));

async function show(name: string, query: string) {
  const load = SCENES.get(name);
  if (!load) throw new Error(`There is no scene "${name}" in workbench/scenes.`);
  // Signs and plates are painted once, so their fonts must be there first.
  await Promise.all([...document.fonts].map((font) => font.load()));
  const scene = await load();
  const report = await scene.show(new SceneParams(new URLSearchParams(query)));
  return { report, reusable: scene.reusable === true };
}

function listScenes(): void {
  const list = document.createElement('ul');
  list.style.cssText = 'height:100%;overflow:auto;margin:0;padding:24px 48px;font:16px/2 Barlow;color:#e8e8ee';
  document.body.replaceChildren(list);
  for (const [name, load] of SCENES) {
    const link = Object.assign(document.createElement('a'), { href: `/workbench/?scene=${name}`, textContent: name });
    link.style.color = '#ffb347';
    const row = list.appendChild(document.createElement('li'));
    load().then(
      (scene) => row.append(link, ` ${scene.about}`),
      (error) => row.append(link, ` is broken: ${error}`),
    );
  }
}

window.workbench = { show, takeFiles: () => offeredFiles.splice(0) };

const address = new URLSearchParams(location.search);
const named = address.get('scene');
if (named) await show(named, location.search);
else if (!address.has('remote')) listScenes();
