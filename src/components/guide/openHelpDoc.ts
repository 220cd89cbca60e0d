import { AppConfig } from '../../core/AppConfig';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { tellUnreached } from '../../core/market/tellUnreached';
import { navigationRef } from '../../navigation/navigationRef';

export function openHelpDoc(docId: string) {
  if (!hasMakerPages()) return void tellUnreached('manual');
  const url = `${AppConfig.commonWebDocUrl}helpCenter/doc/${docId}`;
  navigationRef.navigate('WebScreen', { url });
}
