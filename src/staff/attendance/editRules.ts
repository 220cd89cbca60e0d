import { MultiInputDialog } from '../../components/popup/MultiInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/i18n';
import { attendanceSvc } from './attendanceSvc';

/** Begin and end of work in a shop, as "09:00". */
export async function editRules(shopId: number, shopName = '') {
  try {
    const { data } = await withLoading(() => attendanceSvc.rules({ shopId }));
    MultiInputDialog.show({
      title: t('attendanceRules'),
      message: [shopName, t('attendanceRulesHint')].filter(Boolean).join('\n'),
      options: [
        { hint: t('workBegin'), value: data.begin, isPlain: true },
        { hint: t('workEnd'), value: data.end, isPlain: true },
      ],
      closeWhenConfirm: false,
      async onConfirm([begin, end], close) {
        try {
          const rules = { shopId, begin: begin.trim(), end: end.trim() };
          await attendanceSvc.saveRules({ jsonParam: rules });
          Toast.success(t('saveSuccess'));
          close();
        } catch (error) {
          Toast.show((error as Error).message);
        }
      },
    });
  } catch (error) {
    showError(error as Error);
  }
}
