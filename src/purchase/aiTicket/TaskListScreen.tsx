import { useState } from 'react';
import { pickImages } from '../../components/picture/pickImages';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AiTicketApi, ITicketStatus, type ReadingTask } from './AiTicketApi';
import { ReadingTaskPage } from './ReadingTaskPage';
import { ReadingTaskStore } from './ReadingTaskStore';

/** Labels of garments that were photographed: each fills in new goods, or leads to those that have it. */
export function TaskListScreen({ navigation }: ScreenProps) {
  const [store] = useState(() => new ReadingTaskStore('label'));

  async function add() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.add)) return;
    try {
      const [photo] = await pickImages();
      if (!photo) return;
      await withLoading(() => store.uploadPhoto(photo));
      await loadInBackground(() => store.reload());
    } catch (error) {
      showError(error);
    }
  }

  async function open({ id }: ReadingTask) {
    try {
      const { data } = await withLoading(() => AiTicketApi.checkLabelExist({ id }));
      if (data.tenantSpuId) {
        navigation.navigate('GoodsEditScreen', { type: 'check', goodsId: data.tenantSpuId });
        return;
      }
      navigation.navigate('GoodsEditScreen', {
        type: 'add',
        isScanLabel: true,
        ocrTicketId: id,
        onAddSuccess: () => store.reload().catch(() => undefined),
      });
    } catch (error) {
      showError(error);
    }
  }

  return (
    <ReadingTaskPage
      store={store}
      title={t('scanLabel')}
      addTitle={t('scanLabel')}
      onAdd={add}
      onAction={open}
      actionOf={({ state }) => (state === ITicketStatus.Failed ? undefined : t('scanLabelGoods'))}
    />
  );
}
