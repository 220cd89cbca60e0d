export interface GoodsClassItem {
  id: number;
  name: string;
  namepy: string;
  level: number;
  /** 0 at the top level. */
  parentId: number;
  hasChild: boolean;
  rem: string;
}
