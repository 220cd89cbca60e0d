import { AppConfig } from '../../core/AppConfig';
import { navigationRef } from '../../navigation/navigationRef';

export function openHelpDoc(docId: string) {
  const url = `${AppConfig.commonWebDocUrl}helpCenter/doc/${docId}`;
  navigationRef.navigate('WebScreen', { url });
}
