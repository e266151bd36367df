/**
 * Which geometries can lie in one buffer: those whose stored attributes have the same names, sizes and number types.
 */
import { BufferAttribute, BufferGeometry, Float16BufferAttribute, StaticDrawUsage } from 'three';

type AttributeList = readonly string[] | undefined;

const layoutKeys = new WeakMap<BufferGeometry, Map<AttributeList, string>>();

/** The needed attributes when the geometry has them all, else all that it has. */
function storedNames(geometry: BufferGeometry, needed: AttributeList): readonly string[] {
  return needed?.every((name) => geometry.hasAttribute(name)) ? needed : Object.keys(geometry.attributes);
}

export function layoutKey(geometry: BufferGeometry, needed: AttributeList): string {
  const known = layoutKeys.get(geometry) ?? new Map<AttributeList, string>();
  layoutKeys.set(geometry, known);
  let key = known.get(needed);
  if (key === undefined) {
    const parts = storedNames(geometry, needed).map((name) => {
      const { itemSize, normalized, array } = geometry.attributes[name];
      return `${name}${itemSize}${normalized ? 'n' : ''}${array.constructor.name}`;
    });
    key = [geometry.index ? 'i' : 'n', ...parts].join('|');
    known.set(needed, key);
  }
  return key;
}

/** A view of the geometry without the attributes that a batch does not store. */
export function storedPart(geometry: BufferGeometry, needed: AttributeList): BufferGeometry {
  const view = new BufferGeometry().setIndex(geometry.index);
  for (const name of storedNames(geometry, needed)) view.setAttribute(name, geometry.attributes[name]);
  return view;
}

/** Changes whenever the index or an attribute is edited or replaced. */
export function geometryVersion({ index, attributes }: BufferGeometry): number {
  let sum = index ? index.id + index.version : 0;
  for (const name in attributes) {
    const attribute = attributes[name];
    sum += attribute instanceof BufferAttribute ? attribute.id + attribute.version : attribute.data.version;
  }
  return sum;
}

/** A batch draws whole geometries, and would read half floats as whole numbers. */
export function isStorable({ index, attributes, drawRange }: BufferGeometry): boolean {
  const elements = (index ?? attributes.position).count;
  const drawnWhole = elements > 0 && drawRange.start === 0 && drawRange.count >= elements;
  return drawnWhole && !Object.values(attributes).some((attribute) => attribute instanceof Float16BufferAttribute);
}

/** None of its attributes is announced as changing. */
export function hasStaticUsage({ attributes }: BufferGeometry): boolean {
  for (const name in attributes) {
    const attribute = attributes[name];
    if ((attribute instanceof BufferAttribute ? attribute : attribute.data).usage !== StaticDrawUsage) return false;
  }
  return true;
}
