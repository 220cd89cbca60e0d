import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import type { ConfigItem } from './ConfigItem';
import { CHOICES } from './partyChoices';

/** Offers what a row can be. */
export async function choose(item: ConfigItem) {
  try {
    const choices = await CHOICES[item.key]();
    const options = choices.map(({ name }) => name);
    ActionSheet.showActionSheetWithOptions({ title: t(item.title), options }, (index) => {
      const { name, value } = choices[index];
      item.set(name, value);
    });
  } catch (error) {
    showError(error as Error);
  }
}
