import { NetClient, type Params } from '../../net/NetClient';

const operation = (apiKey: string) => (params: Params) =>
  NetClient.post('/api.do', { apiKey, ...params });

/** The server's operations on goods classes and dictionary entries. */
export const GoodsCategoryApi = {
  fetchMatCategoryList: operation('vx-config-spuStdClass-tree'),
  importMatCategoryList: operation('vx-dres-copyStdClass'),
  getPropsListByType: operation('vx-qtr2-conf-dictListWithDresNum'),
  getCategoryDetail: operation('vx-dres-class-getById'),
  savePropsDict: operation('vx-config-save-dict'),
  enableProperty: operation('vx-config-enable-dict'),
  disableProperty: operation('vx-config-disable-dict'),
};
