import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/texts/i18n';
import { FeedbackSvc } from './FeedbackSvc';

/** Asks what the user misses. The prompt stays open until it could be sent. */
export function askFeedback(module: string, hint?: string) {
  PromptInputDialog.show({
    title: t('feedbackBtn'),
    hint,
    maxLength: 200,
    noDismissWhenCheckFail: true,
    async onConfirm(text) {
      const content = text.trim();
      if (!content) return false;
      await FeedbackSvc.save(module, content);
      Toast.success(t('feedbackThanks'));
    },
  });
}
