// Runs in a page: draws random views one over the other, and each once more into an empty element.
import {
  Fragment,
  getComponentContext,
  m,
  render,
  type Child,
} from '../../../extensions/dark-theme/ui/tessaline/index.ts';

/** Gives the first view that came out otherwise than in an empty element, or null. */
export function findWrongView(seed: number, rounds: number): object | null {
  const random = createRandom(seed);
  const container = document.createElement('div');
  document.body.replaceChildren(container);
  const drawing = createDrawing();
  let views: View[] = [];
  for (let round = 0; round < rounds; round++) {
    const isSelfRefresh = round > 0 && random(3) === 0;
    if (isSelfRefresh) drawing.change(random);
    else {
      const isNew = round === 0 || random(2) === 0;
      views = isNew
        ? createViews(random, 3, { nodes: 'abcdefgh', components: '0123' })
        : rearrange(random, views);
      drawing.draw(container, views);
    }
    const expected = drawing.drawFresh();
    if (container.innerHTML !== expected) {
      return { round, isSelfRefresh, drawn: container.innerHTML, expected };
    }
  }
  return null;
}

type Random = (below: number) => number;

/** A view as plain data, of which any number of specs can be made. */
type View =
  | { kind: 'text'; text: string }
  | { kind: 'nothing' }
  | { kind: 'element'; tag: string; key: string | null; name: string; children: View[] }
  | { kind: 'list' | 'function'; children: View[] }
  | { kind: 'fragment'; key: string | null; children: View[] }
  /** Shows what `outputs` has under its id, which changes without its parent. */
  | { kind: 'component'; key: string | null; id: string }
  /** Draws itself but once. */
  | { kind: 'kept'; key: string }
  /** A DOM node of the page's own. */
  | { kind: 'node'; name: string };

interface Allowed {
  /** The names of DOM nodes, each of which can stand in one place only. */
  nodes: string;
  /** The ids of components. */
  components: string;
}

function createViews(random: Random, depth: number, allowed: Allowed): View[] {
  // Neither a key nor a DOM node can stand twice among siblings.
  const keys = ['1', '2', '3', '4', '5'].filter(() => random(3) > 0);
  const nodes = allowed.nodes.split('');
  const takeKey = () => (random(2) ? (keys.splice(random(keys.length), 1)[0] ?? null) : null);
  return Array.from({ length: 1 + random(6) }, () => {
    const inside = nodes.splice(0, random(3)).join('');
    const children = () =>
      depth > 0 ? createViews(random, depth - 1, { ...allowed, nodes: inside }) : [];
    switch (random(9)) {
      case 0:
        return { kind: 'nothing' };
      case 1:
        return { kind: 'text', text: `${random(9)}` };
      case 2:
        return { kind: random(2) ? 'list' : 'function', children: children() };
      case 3:
        return { kind: 'fragment', key: takeKey(), children: children() };
      case 4: {
        const id = allowed.components[random(4)];
        return id ? { kind: 'component', key: takeKey(), id } : { kind: 'nothing' };
      }
      case 5: {
        const key = takeKey();
        return key ? { kind: 'kept', key } : { kind: 'nothing' };
      }
      case 6:
        return inside ? { kind: 'node', name: inside[0]! } : { kind: 'nothing' };
      default: {
        const tag = random(3) ? 'p' : 'b';
        return { kind: 'element', tag, key: takeKey(), name: `${random(3)}`, children: children() };
      }
    }
  });
}

/** The same views in another order, some of them gone. */
function rearrange(random: Random, views: View[]): View[] {
  return views
    .filter(() => random(6) > 0)
    .map((view) => ({ view, place: random(100) }))
    .toSorted((a, b) => a.place - b.place)
    .map(({ view }) =>
      'children' in view ? { ...view, children: rearrange(random, view.children) } : view,
    );
}

function createDrawing() {
  let latest: View[] = [];
  const outputs: Record<string, View[]> = {};
  const refreshers = new Map<string, Set<() => void>>();

  const createDrawer = () => {
    const nodes = new Map<string, Node>();
    const getNode = (name: string) => {
      const node = nodes.get(name) ?? document.createElement(`own-${name}`);
      nodes.set(name, node);
      return node;
    };
    const Changing = ({ id }: { id: string }) => {
      const { refresh, store, onRemove } = getComponentContext()!;
      const known = refreshers.get(id) ?? new Set();
      refreshers.set(id, known);
      (store.forget as (() => void) | undefined)?.();
      known.add(refresh);
      store.forget = () => known.delete(refresh);
      onRemove(() => (store.forget as () => void)());
      return (outputs[id] ?? []).map(toSpec);
    };
    const Kept = ({ name }: { name: string }) => {
      const { prev, leave } = getComponentContext()!;
      return prev ? leave() : [m('i', null, name), name, m('i', null, name)];
    };
    const toSpec = (view: View): Child => {
      switch (view.kind) {
        case 'nothing':
          return null;
        case 'text':
          return view.text;
        case 'element': {
          const { tag, key, name, children } = view;
          return m(tag, { key, [`data-${name}`]: name }, ...children.map(toSpec));
        }
        case 'list':
          return view.children.map(toSpec);
        case 'function':
          return () => view.children.map(toSpec);
        case 'fragment':
          return m(Fragment, { key: view.key }, ...view.children.map(toSpec));
        case 'component':
          return m(Changing, { key: view.key, id: view.id });
        case 'kept':
          return m(Kept, { key: view.key, name: view.key });
        case 'node':
          return getNode(view.name);
      }
    };
    return (container: Element, views: View[]) => render(container, views.map(toSpec));
  };

  const drawInPlace = createDrawer();
  return {
    draw(container: Element, views: View[]) {
      latest = views;
      drawInPlace(container, views);
    },
    /** Changes what some components show, and has them draw themselves. */
    change(random: Random) {
      const id = `${random(4)}`;
      outputs[id] = createViews(random, 1, { nodes: '', components: '' });
      for (const refresh of Array.from(refreshers.get(id) ?? [])) refresh();
    },
    drawFresh(): string {
      const container = document.createElement('div');
      createDrawer()(container, latest);
      const { innerHTML } = container;
      render(container, null);
      return innerHTML;
    },
  };
}

/** The same numbers for the same seed. */
function createRandom(seed: number): Random {
  let state = seed;
  return (below) => {
    state = (state + 0x6d2b_79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed);
    return ((mixed ^ (mixed >>> 14)) >>> 0) % below;
  };
}
