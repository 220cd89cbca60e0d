import { Toast } from '../components/popup/Toast';
import { AppConfig } from '../core/AppConfig';
import { t } from '../core/texts/i18n';
import type { ScreenProps } from '../navigation/ScreenProps';
import { SharePlatform, ShareSvc } from '../platform/ShareSvc';
import type { PastersStore } from './PastersStore';
import { PasterCollect } from './pasters/PasterCollect';

function openMall() {
  const { userName, tenantId, stickerSpuId: spuId } = AppConfig.mallMiniProgram;
  const query = new URLSearchParams({ page: 'goods', tenantId, spuId });
  const program = { userName, miniProgramType: 0, path: `pages/goods_detail/index?${query}` };
  ShareSvc.launchMiniProgram(program, (isOpened) => {
    if (!isOpened) Toast.show(t('jumpFailCheckWechat'));
  });
}

/** Gets stickers: the first ones are free, others are sold by the maker's mall. */
export function handleCollect(
  { canPickUp, printPage }: Pick<PastersStore, 'canPickUp' | 'printPage'>,
  navigation: ScreenProps['navigation'],
) {
  if (canPickUp) {
    navigation.navigate('ModalScreen', {
      clickMaskDisable: false,
      renderContent: (sheet: ScreenProps['navigation']) => (
        <PasterCollect printPage={printPage} onClose={() => sheet.goBack()} />
      ),
    });
    return;
  }
  ShareSvc.isInstall(SharePlatform.wechat, (isInstalled) => {
    if (isInstalled) openMall();
    else Toast.show(t('jumpFailUninstallWechat'));
  });
}
