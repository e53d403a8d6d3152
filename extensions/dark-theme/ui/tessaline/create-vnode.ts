import { Fragment, isNodeSpec, isSpec } from './spec.ts';
import type { Child, ComponentSpec } from './types.ts';
import { ArrayVNode } from './vnodes/array.ts';
import type { VNodeBase } from './vnodes/base.ts';
import { ComponentVNode } from './vnodes/component.ts';
import { ElementVNode } from './vnodes/element.ts';
import { InlineFunctionVNode } from './vnodes/inline-function.ts';
import { NativeVNode } from './vnodes/native.ts';
import { NullVNode } from './vnodes/null.ts';
import { TextVNode } from './vnodes/text.ts';

export function createVNode(spec: Child, parent: VNodeBase | null): VNodeBase {
  if (isNodeSpec(spec)) return new ElementVNode(spec, parent);
  if (isSpec(spec)) return createComponentVNode(spec, parent);
  if (typeof spec === 'string') return new TextVNode(spec, parent);
  if (spec == null) return new NullVNode(parent);
  if (typeof spec === 'function') return new InlineFunctionVNode(spec, parent);
  if (spec instanceof Node) return new NativeVNode(spec, parent);
  if (Array.isArray(spec)) return new ArrayVNode(spec, null, parent);
  throw new Error('Unable to create virtual node for spec');
}

function createComponentVNode(spec: ComponentSpec, parent: VNodeBase | null): VNodeBase {
  return spec.type === Fragment
    ? new ArrayVNode(spec.children, spec.props.key, parent)
    : new ComponentVNode(spec, parent);
}
