import { makeAutoObservable, observable } from 'mobx';
import type { FunctionNode } from '../../core/rights/Features';

const leavesOf = ({ code, items = [] }: FunctionNode): string[] =>
  items.length ? items.flatMap(leavesOf) : [code];

/** Which functions are ticked. A heading has no tick of its own: it shows one when all below it do. */
export class FunctionTicks {
  private readonly leaves = observable.set<string>();

  constructor() {
    makeAutoObservable(this);
  }

  isTicked = (node: FunctionNode) => leavesOf(node).every((code) => this.leaves.has(code));

  /** Some of what stands below a heading, but not all. */
  isPartly = (node: FunctionNode) =>
    !this.isTicked(node) && leavesOf(node).some((code) => this.leaves.has(code));

  toggle(node: FunctionNode) {
    const isOn = !this.isTicked(node);
    for (const code of leavesOf(node)) {
      if (isOn) this.leaves.add(code);
      else this.leaves.delete(code);
    }
  }

  replace(codes: string[]) {
    this.leaves.replace(codes);
  }

  /** The codes of all nodes that show a tick. */
  within(nodes: FunctionNode[]): string[] {
    return nodes.flatMap((node) => [
      ...(this.isTicked(node) ? [node.code] : []),
      ...this.within(node.items ?? []),
    ]);
  }
}
