import { operation, type Rows } from '../../net/operation';

import type { PropsEntry } from './PropsEntry';

/** The server's operations on goods classes and dictionary entries. */
export const GoodsCategoryApi = {
  fetchMatCategoryList: operation('vx-config-spuStdClass-tree'),
  importMatCategoryList: operation('vx-dres-copyStdClass'),
  getPropsListByType: operation<Rows<PropsEntry>>('vx-qtr2-conf-dictListWithDresNum'),
  getCategoryDetail: operation('vx-dres-class-getById'),
  savePropsDict: operation('vx-config-save-dict'),
  enableProperty: operation('vx-config-enable-dict'),
  disableProperty: operation('vx-config-disable-dict'),
};
