import { MultiInputDialog } from '../../components/popup/MultiInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import { type AttendanceRules, attendanceSvc } from './attendanceSvc';

/** Begin and end of work in a shop, as "09:00". */
export async function editRules(shopId: number, shopName = '') {
  const readAnew = async () => {
    const { begin, end } = (await attendanceSvc.rules({ shopId })).data;
    return { begin, end };
  };
  const setting = new SharedSetting<AttendanceRules>({
    readAnew,
    send: (rules) => attendanceSvc.saveRules({ jsonParam: { shopId, ...rules } }),
    textOf: fieldTexts({ begin: 'workBegin', end: 'workEnd' }),
  });
  try {
    const rules = await withLoading(readAnew);
    setting.opened(rules);
    MultiInputDialog.show({
      title: t('attendanceRules'),
      message: [shopName, t('attendanceRulesHint')].filter(Boolean).join('\n'),
      options: [
        { hint: t('workBegin'), value: rules.begin, isPlain: true },
        { hint: t('workEnd'), value: rules.end, isPlain: true },
      ],
      closeWhenConfirm: false,
      async onConfirm([begin, end], close) {
        try {
          await setting.save({ begin: begin.trim(), end: end.trim() });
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
