/** What views are described with. */

/** One element or component, with what belongs inside it. */
export type Spec = NodeSpec | ComponentSpec;

export interface NodeSpec {
  /** The tag name. */
  type: string;
  props: ElementProps;
  children: Child[];
}

export interface ComponentSpec {
  type: Component<never>;
  props: Keyed;
  children: Child[];
}

export interface Keyed {
  /** Tells siblings apart from one drawing to the next. */
  key?: unknown;
}

/** What may stand as a child, or be the answer of a component. */
export type Child = Spec | string | null | undefined | Node | InlineFunction | Child[];

/** Draws from its props; the children of its spec follow as further arguments. */
export type Component<Props = object> = (props: Props, ...children: Child[]) => Child;

/** A child that is worked out when its place in the page is known. */
export type InlineFunction = (context: InlineFunctionContext) => Child;

export interface InlineFunctionContext {
  parent: Node;
  /** The first of `nodes`, or null before anything is drawn. */
  node: Node | null;
  nodes: Node[];
}

export type ClassValue = string | null | undefined | false | ClassValue[] | Record<string, unknown>;

type StyleValue = string | Record<string, string | number | null | undefined>;

/**
 * Beside the fields named here, "on" and an event's name set a listener, and any other name sets an
 * attribute: true gives an empty one, false and null remove it.
 */
export interface ElementProps extends Keyed {
  class?: ClassValue;
  style?: StyleValue | null;
  oncreate?: ElementHook;
  onupdate?: ElementHook;
  /** Follows every drawing, the first one too. */
  onrender?: ElementHook;
  onremove?: ElementHook;
  [name: string]: unknown;
}

// A method's parameter is compared loosely, so that a hook may ask for the element that it belongs to.
type ElementHook = { hook(element: Element): void }['hook'];

/** What a component sees while it draws. */
export interface ComponentContext {
  spec: ComponentSpec;
  /** The spec of the drawing before, null at the first. */
  prev: ComponentSpec | null;
  /** Lives as long as the component keeps its place in the tree. */
  store: Record<string, unknown>;
  /** Gives the store; the defaults count only at the first call that brings any. */
  getStore: <Store extends object>(defaults?: Store) => Store;
  node: Node | null;
  nodes: Node[];
  parent: Node;
  onCreate: (hook: ComponentHook) => void;
  onUpdate: (hook: ComponentHook) => void;
  onRender: (hook: ComponentHook) => void;
  onRemove: (hook: ComponentHook) => void;
  /** Draws the component again by itself, with the props of its latest drawing. */
  refresh: () => void;
  /** As a component's answer: leave what is in the page. */
  leave: () => Child;
}

/** Called with the nodes that the component stands for, or with null when there are none. */
export type ComponentHook = { hook(...nodes: (Node | null)[]): void }['hook'];
