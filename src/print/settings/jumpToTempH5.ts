import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { SceneType } from '../SceneType';

interface Template {
  printerConfigId?: number;
  printerTypeId?: number;
  scene?: SceneType;
}

/** The page on which the maker offers layouts for what a printer prints. */
export function jumpToTempH5({ printerConfigId, printerTypeId, scene }: Template) {
  const query = [
    'jwCode=9999',
    `printerConfigId=${printerConfigId}`,
    `printerConnType=${printerTypeId}`,
    `scenes=${scene}`,
    ...(scene === SceneType.bill ? ['ticketTypes=1'] : []),
  ].join('&');
  navigationRef.navigate('WebScreen', {
    url: `${AppConfig.printWebUrl}?${query}`,
    title: t('templateLayout'),
  });
}
