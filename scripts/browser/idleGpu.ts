// A WebGL that agrees to everything and draws nothing. With it the whole game runs, renderer and all, at the cost of
// its script alone: in a browser whose screens are being walked, and in Node.

/** The browser receives this function as text, so it may use nothing from outside itself. */
export function installIdleGpu(): void {
  const LIMITS: Record<string, unknown> = {
    VERSION: 'WebGL 2.0',
    SHADING_LANGUAGE_VERSION: 'WebGL GLSL ES 3.00',
    VENDOR: 'Corvena',
    RENDERER: 'Idle GPU',
    MAX_SAMPLES: 4,
    MAX_TEXTURE_IMAGE_UNITS: 16,
    MAX_VERTEX_ATTRIBS: 16,
    SCISSOR_BOX: [0, 0, 1, 1],
    VIEWPORT: [0, 0, 1, 1],
  };
  const ANY_OTHER_LIMIT = 4096;
  const EXTENSIONS = /parallel_shader_compile|color_buffer|float_linear|multi_draw$|lose_context/;

  /** A constant's value is its place in this list, so that a question can be answered by its name. */
  const constants = ['NONE'];
  const constant = (name: string): number => {
    if (!constants.includes(name)) constants.push(name);
    return constants.indexOf(name);
  };

  /** Whatever is not among `known` is made up when it is first asked for, and kept. */
  const agreeable = (known: object): object => {
    const inventor = new Proxy(
      {},
      {
        get(_target, name, asked) {
          if (typeof name !== 'string' || name === 'then') return undefined;
          const call = /^(create|fence)/.test(name) ? () => ({}) : () => {};
          const value = /^[A-Z]/.test(name) ? constant(name) : call;
          Object.defineProperty(asked, name, { value, writable: true });
          return value;
        },
      },
    );
    return Object.setPrototypeOf(known, inventor);
  };

  const idleContext = (canvas: HTMLCanvasElement): object =>
    agreeable({
      canvas,
      NO_ERROR: 0,
      get drawingBufferWidth() {
        return canvas.width;
      },
      get drawingBufferHeight() {
        return canvas.height;
      },
      getParameter: (id: number) => LIMITS[constants[id]] ?? (constants[id]?.startsWith('MAX') ? ANY_OTHER_LIMIT : 0),
      getExtension: (name: string) => (EXTENSIONS.test(name) ? agreeable({}) : null),
      getSupportedExtensions: () => [],
      getContextAttributes: () => ({ alpha: true, depth: true }),
      getShaderPrecisionFormat: () => ({ precision: 23, rangeMin: 127, rangeMax: 127 }),
      getProgramParameter: (_program: object, id: number) => (constants[id]?.startsWith('ACTIVE') ? 0 : true),
      getShaderParameter: () => true,
      getProgramInfoLog: () => '',
      getShaderInfoLog: () => '',
      getError: () => 0,
      isContextLost: () => false,
      checkFramebufferStatus: () => constant('FRAMEBUFFER_COMPLETE'),
      clientWaitSync: () => constant('ALREADY_SIGNALED'),
    });

  const contexts = new WeakMap<HTMLCanvasElement, object>();
  const { getContext } = HTMLCanvasElement.prototype;
  Object.assign(HTMLCanvasElement.prototype, {
    getContext(this: HTMLCanvasElement, kind: string, options: unknown) {
      if (!kind.includes('webgl')) return getContext.call(this, kind, options);
      if (!contexts.has(this)) contexts.set(this, idleContext(this));
      return contexts.get(this);
    },
  });
}
