/** How the V8 engine kit is named in a list of items, and written in a look: a bit for each of its five parts. */

export const ENGINE_KIT_ITEM = 'kit:t333';
export const ENGINE_KIT_CODE = /^[01]{5}$/;
