import { AppConfig } from '../../core/AppConfig';
import { tellUnreached } from '../../core/market/tellUnreached';
import { stores } from '../../core/stores';
import { navigationRef } from '../../navigation/navigationRef';

/** Whether the maker's own pages are there, such as these documents: where there are none, nothing leads to them. */
export const hasHelpDocs = () => !stores.commonStore?.unreached.manual;

export function openHelpDoc(docId: string) {
  if (!hasHelpDocs()) return void tellUnreached('manual');
  const url = `${AppConfig.commonWebDocUrl}helpCenter/doc/${docId}`;
  navigationRef.navigate('WebScreen', { url });
}
