import { RightsSvc } from '../../core/rights/RightsSvc';
import { operation, type Rows } from '../../net/operation';

/** A position as the list shows it. */
export interface Position {
  id: number;
  ver?: number;
  name: string;
  /** That of the boss is "gm". */
  code: string;
  flag: number;
  /** 1 for those that every shop begins with. */
  sysFlag?: number;
  /** In which areas it may do something, where the server tells. */
  areas?: string[];
  /** False where the position has rights that the user lacks: he puts nobody into it. */
  mayGive?: boolean;
}

/** A position with its rights. */
export interface PositionDetail extends Position {
  funcs?: { id: string }[];
  cols?: { colAlias: string; mode: number | string }[];
  roleParams?: { onlyShowOwnSales?: number };
}

/** The server's operations on positions. */
export const roleApi = {
  loadPositions: operation<Rows<Position>>('vx-om-getPositionList'),
  getFunctionList: RightsSvc.catalogue,
  getPositionFunctionDetail: operation<PositionDetail>('vx-om-role-getWithPrivs'),
  save: operation<{ val: number }>('vx-om-role-saveWithPrivs'),
  enable: operation('vx-om-role-enable'),
  disable: operation('vx-om-role-disable'),
  resetFunctions: operation('vx-om-role-reset'),
};
