import { type ReactNode, useEffect, useMemo } from 'react';
import { StyleSheet, Text } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { Touchable } from '../../components/form/Touchable';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { createDuoAddressTaskOwner } from '../../duo/createDuoAddressTaskOwner';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Props extends ScreenProps {
  title: string;
  /** What wasn't loaded can't be saved. */
  isReady?: boolean;
  hasChanges: () => boolean;
  load?: () => Promise<unknown>;
  /** What has to be mended before a save. */
  fault: () => string | undefined;
  /** Whether all is there that a save sends; tells the user if not. */
  isComplete?: () => boolean;
  /** Afterwards nothing is unsaved. */
  save: () => Promise<unknown>;
  onSaved?: () => void;
  /** In place of saving; nothing where there is nothing to do. */
  action?: { text: string; run: () => void } | null;
  remove?: { text: string; question: string; work: () => Promise<unknown> };
  children: ReactNode;
}

/** The form of something that is kept beside a customer's record. */
export function CareEditorPage(props: Props) {
  const { navigation, route, title, isReady = true, hasChanges, load, remove, children } = props;
  const { action } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const leave = useUnsavedWork({ navigation, route, hasChanges });
  const activity = useDuoNewbieActivity();
  const owner = useMemo(
    () => createDuoAddressTaskOwner({ activity, close: () => navigation.goBack() }),
    [activity, navigation],
  );
  useEffect(() => owner.dispose, [owner]);

  const { unread } = useReading(async () => load?.());

  /** One thing at a time. Whoever has left the page meanwhile isn't bothered with it. */
  async function run(work: () => Promise<unknown>, done: string, receive?: () => void) {
    const task = owner.begin();
    if (!task) return;
    try {
      await withLoading(work);
      if (!task.isCurrent()) return;
      Toast.success(done);
      task.finish(receive);
    } catch (error) {
      if (task.isCurrent()) showError(error);
    } finally {
      task.cancel();
    }
  }

  async function handleSave() {
    endEditing();
    const fault = props.fault();
    if (fault) Toast.show(fault);
    else if (props.isComplete?.() !== false) await run(props.save, t('saveSuccess'), props.onSaved);
  }

  async function handleRemove({ question, work }: NonNullable<Props['remove']>) {
    if (await asyncConfirmAlert({ message: question, showCancelBtn: true })) {
      await run(work, t('deleteSuccess'));
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} onLeftClickHandler={leave} />
      {isReady ? (
        <DuoContentSafeAreaView>
          <FormScroll>
            <SeparatorLine height={10} transparent />
            {children}
          </FormScroll>
          {action === null ? null : (
            <FormFooter text={action?.text ?? t('save')} onClick={action?.run ?? handleSave} />
          )}
          {remove ? (
            <Touchable
              style={styles.remove}
              hitSlop={4}
              accessibilityRole="button"
              onPress={() => handleRemove(remove)}
            >
              <Text style={styles.link}>{remove.text}</Text>
            </Touchable>
          ) : null}
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
      <CustomKeyboardToolbar />
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    remove: { height: 40, alignSelf: 'center', justifyContent: 'center' },
    link: texts(theme).link,
  });
}
