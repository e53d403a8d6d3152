import type { VNodeContext } from './context.ts';

/** One piece of one drawing. The next drawing makes new nodes, which take over the DOM of old ones. */
export abstract class VNodeBase {
  parentVNode: VNodeBase | null;
  /** Given to the node before any of its steps. */
  context!: VNodeContext;

  constructor(parent: VNodeBase | null) {
    this.parentVNode = parent;
  }

  /** Whether children may take over DOM that was in the page before anything was drawn there. */
  mayTakeOver(): boolean {
    return this.parentVNode?.mayTakeOver() ?? false;
  }

  /** Whether this new node can take over the old one. */
  abstract matches(other: VNodeBase): boolean;

  key(): unknown {
    return null;
  }

  children(): VNodeBase[] {
    return noChildren;
  }

  /** Makes or finds DOM for a node that takes over none. */
  attach(): void {}

  detach(): void {}

  /** Takes over the old node's DOM; the `LEAVE` marker ends the work on this node. */
  update(_old: VNodeBase): object | null {
    return null;
  }

  // These follow the same step of everything inside the node.
  attached(): void {}
  detached(): void {}
  updated(): void {}
}

const noChildren: VNodeBase[] = [];
