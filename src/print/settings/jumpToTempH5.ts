/*
 * Builds the web address from a printer's ids and scene, then opens it in the app's web screen;
 * only receipts add ticketTypes.
 */
import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { SceneType } from '../SceneType';

interface Printer {
  printerConfigId?: number;
  printerTypeId?: number;
  scene?: SceneType;
}

/** Opens the web page on which the papers of a printer are laid out. */
export function jumpToTempH5({ printerConfigId, printerTypeId, scene }: Printer) {
  const query = [
    'jwCode=9999',
    `printerConfigId=${printerConfigId}`,
    `printerConnType=${printerTypeId}`,
    `scenes=${scene}`,
    ...(scene === SceneType.bill ? ['ticketTypes=1'] : []),
  ];
  // Needs printWebUrl to be set, which layoutOpener checks first; the query is simply appended.
  const url = `${AppConfig.printWebUrl}?${query.join('&')}`;
  navigationRef.navigate('WebScreen', { url, title: t('paperLayouts') });
}
