import { AppAlert } from '../../components/popup/AppAlert';
import { t } from '../texts/i18n';

/** What the user typed counts, or what others have made of it. */
export type Whose = 'typed' | 'now';

/** A field that both have changed, with what either wrote. */
export const bothValues = (name: string, theirs: unknown, yours: unknown) =>
  t('bothValues', { name, theirs, yours });

/** Somebody else has changed the same meanwhile: the user decides. */
export function askWhose(parts: readonly string[]): Promise<Whose> {
  return new Promise((resolve, reject) => {
    const buttons = [
      { text: t('keepTheirs'), onPress: () => resolve('now') },
      { text: t('saveYours'), onPress: () => resolve('typed') },
    ];
    const onSuppressed = () => reject(new Error(''));
    const message = [t('bothChanged'), ...new Set(parts)].join('\n');
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed });
  });
}
