import { makeAutoObservable, observableRef } from 'mobx';
import { toggleBranch } from '../../components/filter/toggleBranch';
import { type ClassTreeNode, flatNodes } from './ClassTreeNode';
import { type TreeRow, treeRows, type WillSetRow } from './treeRows';

interface Options {
  /** One class or several are picked; otherwise the tree is only shown. */
  isSelecting: boolean;
  supportMultiSelect: boolean;
  willSetRow?: WillSetRow;
}

const keyOf = ({ key }: ClassTreeNode) => key ?? '';

const isAllClasses = (node: ClassTreeNode) => !node.key;

const withoutChildren = ({ child: _child, ...node }: ClassTreeNode): ClassTreeNode => node;

/** What of a class tree is open, and which classes are picked. */
export class TreeListStore {
  data: readonly ClassTreeNode[] = [];
  /** The picked classes in the order in which they were picked. */
  selectedItems: ClassTreeNode[] = [];
  options: Options = { isSelecting: false, supportMultiSelect: false };
  /** What was opened or closed by hand, by key. */
  private readonly openStates = new Map<string, boolean>();
  /** The single pick, once somebody made one. */
  private readonly marks = new Map<string, boolean>();
  private isPickedByHand = false;

  constructor() {
    makeAutoObservable<TreeListStore, 'isPickedByHand'>(
      this,
      { data: observableRef, selectedItems: observableRef, options: false, isPickedByHand: false },
      { autoBind: true },
    );
  }

  get rows(): TreeRow[] {
    return treeRows(this.data, this.isOpen, this.options.willSetRow);
  }

  private get pickedKeys() {
    return new Set(this.selectedItems.map(keyOf));
  }

  isOpen(node: ClassTreeNode) {
    return this.openStates.get(keyOf(node)) ?? node.isExpand;
  }

  isPicked(node: ClassTreeNode) {
    return this.pickedKeys.has(keyOf(node));
  }

  /** A tree that comes again, say from the server, doesn't undo what the user has picked. */
  setData(data: readonly ClassTreeNode[]) {
    this.data = data;
    if (!this.isPickedByHand) {
      this.pickMarked();
      return;
    }
    const known = new Set(flatNodes(data).map(keyOf));
    this.selectedItems = this.selectedItems.filter((node) => known.has(keyOf(node)));
  }

  changedExpandState(node: ClassTreeNode) {
    this.openStates.set(keyOf(node), !this.isOpen(node));
  }

  /** Picks one class, or lets it go, and gives it. */
  didSelectedIcon(node: ClassTreeNode): ClassTreeNode {
    const selected = !this.isMarked(node);
    this.marks.set(keyOf(node), selected);
    this.pickMarked();
    return { ...withoutChildren(node), selected };
  }

  onMultiSelectPress(node: ClassTreeNode) {
    this.isPickedByHand = true;
    if (!this.options.supportMultiSelect) {
      const others = this.selectedItems.filter((other) => keyOf(other) !== keyOf(node));
      this.selectedItems = this.isPicked(node) ? others : [...others, node];
      return;
    }
    this.selectedItems = toggleBranch(this.selectedItems, node, {
      keyOf,
      childrenOf: ({ child = [] }) => child,
      isAll: isAllClasses,
    });
  }

  onMultiSelectReset() {
    this.isPickedByHand = true;
    this.selectedItems = this.rows.filter((row) => row.type !== 'separator' && isAllClasses(row));
  }

  /** The picked classes, without those below them. */
  get picked(): ClassTreeNode[] {
    return this.selectedItems.map(withoutChildren);
  }

  private isMarked(node: ClassTreeNode) {
    return this.marks.get(keyOf(node)) ?? node.selected;
  }

  private pickMarked() {
    this.isPickedByHand = false;
    this.selectedItems = this.options.isSelecting ? flatNodes(this.data).filter(this.isMarked) : [];
  }
}
