import { operation, type Rows } from '../../net/operation';
import type { ClassDetail } from '../classes/CategoryStore';
import type { ClassOption } from '../classes/ClassTreeNode';
import type { PropsEntry } from './PropsEntry';

/** The server's operations on goods classes and dictionary entries. */
export const GoodsCategoryApi = {
  queryClassTree: operation<{ options: ClassOption[] }>('vx-dres-queryClassTree'),
  saveCategory: operation<{ val: number }>('vx-dres-class-save'),
  enableCategory: operation('vx-dres-class-enable'),
  disableCategory: operation('vx-dres-class-disable'),
  /** The tree of standard classes. */
  fetchMatCategoryList: operation<{ options: ClassOption[] }>('vx-config-spuStdClass-tree'),
  importMatCategoryList: operation<{ val: number }>('vx-dres-copyStdClass'),
  getPropsListByType: operation<Rows<PropsEntry>>('vx-qtr2-conf-dictListWithDresNum'),
  getCategoryDetail: operation<ClassDetail>('vx-dres-class-getById'),
  savePropsDict: operation('vx-config-save-dict'),
  saveClassOrder: operation('vx-config-batchUpdateGoodsClassShowOrder'),
  savePropsOrder: operation('vx-config-batchUpdateDictShowOrder'),
  enableProperty: operation('vx-config-enable-dict'),
  disableProperty: operation('vx-config-disable-dict'),
};
