/*
 * Draws a component by calling its function and giving the answer a single child node. A first
 * drawing goes through attach, a later one through update, which takes over the old node's store
 * so that state and hooks outlive the node. Both call #unbox, which sets the static context while
 * the function runs. A component can also be drawn by itself: the context's refresh finds the
 * newest node through the store's ACTIVE entry, and #redraw then replaces only the child.
 */
import { addComponentPlugins, deleteComponentPlugins } from '../component-plugins.ts';
import type { Child, ComponentContext, ComponentHook, ComponentSpec } from '../types.ts';
import { VNodeBase } from './base.ts';
import type { VNodeContext } from './context.ts';

// The store's hidden places.
const CREATED = Symbol('created');
const UPDATED = Symbol('updated');
const RENDERED = Symbol('rendered');
const REMOVED = Symbol('removed');
const ACTIVE = Symbol('active');
const DEFAULTS_ASSIGNED = Symbol('defaults assigned');

type HookName = typeof CREATED | typeof UPDATED | typeof RENDERED | typeof REMOVED;

interface ComponentStore extends Record<string, unknown> {
  [CREATED]?: ComponentHook;
  [UPDATED]?: ComponentHook;
  [RENDERED]?: ComponentHook;
  [REMOVED]?: ComponentHook;
  /** The component's newest node, null once it is removed. */
  [ACTIVE]: ComponentVNode | null;
  [DEFAULTS_ASSIGNED]?: boolean;
}

/** What the context of one drawing shows, which handlers may keep. */
interface View {
  prev: ComponentSpec | null;
  place: VNodeContext;
}

export class ComponentVNode extends VNodeBase {
  /** Of the component whose function is running. */
  static context: ComponentContext | null = null;

  #lock = false;
  readonly #spec: ComponentSpec;
  #view: View | null = null;
  #store: ComponentStore = { [ACTIVE]: this };
  #children: VNodeBase[] = [];

  constructor(spec: ComponentSpec, parent: VNodeBase | null) {
    super(parent);
    this.#spec = spec;
  }

  /**
   * Compares the functions themselves, so a component function that is created anew for each
   * drawing never matches.
   */
  override matches(other: VNodeBase): boolean {
    return other instanceof ComponentVNode && other.#spec.type === this.#spec.type;
  }

  override key(): unknown {
    return this.#spec.props.key;
  }

  override children(): VNodeBase[] {
    return this.#children;
  }

  override attach(): void {
    const { vdom } = this.context;
    addComponentPlugins(this.#spec.type);
    const answer = this.#unbox(this.context, null);
    // On a first drawing there is no DOM to leave as it is, so LEAVE counts as a missing child.
    this.#children = [vdom.createVNode(answer === vdom.LEAVE ? null : answer, this)];
  }

  override update(old: ComponentVNode): object | null {
    const { vdom } = this.context;
    // The store and view must be taken over before #unbox runs: the context captures the store, so
    // hooks set by the function would otherwise land in one that is thrown away, and #unbox clears
    // the old view's prev.
    this.#store = old.#store;
    this.#store[ACTIVE] = this;
    this.#view = old.#view;
    addComponentPlugins(this.#spec.type);
    // The component sees its DOM as it stands.
    const answer = this.#unbox(old.context, old.#spec);
    if (answer !== vdom.LEAVE) {
      this.#children = [vdom.createVNode(answer, this)];
      return null;
    }
    this.#children = old.#children;
    vdom.adoptVNode(this.#children[0]!, this);
    // The child is kept and nothing new is drawn, so the plugins added above are taken back here
    // instead of in updated.
    deleteComponentPlugins(this.#spec.type);
    return vdom.LEAVE;
  }

  override attached(): void {
    deleteComponentPlugins(this.#spec.type);
    this.#callHooks(CREATED, RENDERED);
  }

  override updated(): void {
    deleteComponentPlugins(this.#spec.type);
    this.#callHooks(UPDATED, RENDERED);
  }

  override detach(): void {
    // From here on nothing may draw it again, whatever the hooks inside it ask for.
    this.#store[ACTIVE] = null;
  }

  override detached(): void {
    this.#callHooks(REMOVED);
  }

  /** Draws the component by itself, where it stands. */
  refresh(): void {
    // ACTIVE already points to this node while its function runs, so a refresh called from inside
    // the function ends up here.
    if (this.#lock) throw new Error('Calling refresh during unboxing causes infinite loop');
    const { vdom } = this.context;
    if (vdom.isBroken) vdom.restart();
    // Until then another drawing may have renewed or removed the component.
    else vdom.whenIdle(() => this.#store[ACTIVE] && this.#store[ACTIVE].#redraw());
  }

  /**
   * Keeps this node and swaps its child, so update plays no part. That is why prev is the node's
   * own spec and why the hooks are called here: execute is given the child, not the component.
   */
  #redraw(): void {
    const { vdom } = this.context;
    const answer = this.#unbox(this.context, this.#spec);
    if (answer === vdom.LEAVE) return;
    const [old] = this.#children;
    const child = vdom.createVNode(answer, this);
    this.#children = [child];
    vdom.execute(child, old!);
    this.#callHooks(UPDATED, RENDERED);
  }

  /** Runs the component's function, which sees its DOM in the given place. */
  #unbox(place: VNodeContext, prev: ComponentSpec | null): Child {
    // Else each drawing would keep the one before in memory.
    if (this.#view) this.#view.prev = null;
    // During an update, place is the old node's context, so the function reads the DOM of the last
    // drawing. The finally block then points it to this node's context, and handlers that kept the
    // view read the current DOM.
    const view = { prev, place };
    this.#view = view;
    const outer = ComponentVNode.context;
    this.#lock = true;
    ComponentVNode.context = this.#createContext(view);
    try {
      return this.#spec.type(this.#spec.props as never, ...this.#spec.children);
    } finally {
      ComponentVNode.context = outer;
      this.#lock = false;
      view.place = this.context;
    }
  }

  #createContext(view: View): ComponentContext {
    const store = this.#store;
    const { vdom, parent } = this.context;
    return {
      spec: this.#spec,
      store,
      parent,
      get prev() {
        return view.prev;
      },
      get node() {
        return view.place.node;
      },
      get nodes() {
        return view.place.nodes;
      },
      getStore: <Store extends object>(defaults?: Store) => {
        // Copied in once for the life of the store, so later drawings don't reset values that have
        // changed since.
        if (defaults && !store[DEFAULTS_ASSIGNED]) {
          Object.assign(store, defaults);
          store[DEFAULTS_ASSIGNED] = true;
        }
        return store as unknown as Store;
      },
      // There is one slot for each kind of hook: setting it again replaces the earlier hook, and a
      // drawing that sets none keeps the one before.
      onCreate: (hook) => void (store[CREATED] = hook),
      onUpdate: (hook) => void (store[UPDATED] = hook),
      onRender: (hook) => void (store[RENDERED] = hook),
      onRemove: (hook) => void (store[REMOVED] = hook),
      refresh: () => store[ACTIVE]?.refresh(),
      leave: () => vdom.LEAVE as Child,
    };
  }

  #callHooks(...names: HookName[]): void {
    for (const name of names) {
      const hook = this.#store[name];
      if (!hook) continue;
      // Read anew for each hook, as the one before may have changed the DOM. Two top nodes give
      // hook(a, b), none gives hook(null).
      const { nodes } = this.context;
      hook(...(nodes.length > 0 ? nodes : [null]));
    }
  }
}
