/*
 * Puts up a sheet at the bottom of the screen in which a sticker's title and subtitle are edited,
 * and sends the edits to the server. What is typed goes from the two cells into a form object that
 * lives as long as the sheet, and save reads it back from there. The sheet closes after a
 * successful save, on cancel, or when there was nothing to save; a failed request leaves it open.
 * The caller gets no new name from here, so a page that shows the name has to load it again.
 */
import { useContext, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { RecordForm } from '../../customer/care/RecordForm';
import type { Sticker } from '../Sticker';
import { StickerSvc } from '../StickerSvc';

interface Props {
  sticker: Pick<Sticker, 'code' | 'name' | 'subTitle'>;
}

/**
 * Holds for the title and the subtitle alike.
 */
const MOST_LETTERS = 50;

/** The words at the top of what customers see. */
function TitleChangeContent({ sticker }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  // The initializer runs on the first render only, so the form keeps its edits through later ones;
  // a form made directly in the body would start again from the sticker each time.
  const [form] = useState(() => new RecordForm<Props['sticker']>(sticker));

  async function save() {
    // The trim serves the test alone: a title of mere spaces is refused, but one with spaces
    // around it is sent as typed. This comes before the test for changes, so a sticker that never
    // had a title isn't let through just because nobody touched it.
    if (!form.record.name?.trim()) return Toast.show(t('stickerTitleMissing'));
    if (!form.hasChanges) return popup.close();
    try {
      // Success and closing wait for the answer. If the request fails, both are skipped and the
      // typed words are still there for another try.
      await withLoading(() => StickerSvc.rename(sticker.code, form.changes));
      Toast.success(t('saveSuccess'));
      popup.close();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={styles.card}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('stickerRename')}</Text>
        <DebouncedTouchable
          style={styles.action}
          accessibilityRole="button"
          onPress={() => popup.close()}
        >
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </DebouncedTouchable>
        <DebouncedTouchable style={styles.action} accessibilityRole="button" onPress={save}>
          <Text style={styles.save}>{t('save')}</Text>
        </DebouncedTouchable>
      </View>
      <FormEditorCell
        title={t('stickerTitle')}
        required
        maxLength={MOST_LETTERS}
        value={sticker.name}
        placeholder={t('stickerTitleMissing')}
        onValueChange={(name) => form.change({ name })}
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('stickerSubTitle')}
        maxLength={MOST_LETTERS}
        value={sticker.subTitle}
        placeholder={t('pleaseInput')}
        onValueChange={(subTitle) => form.change({ subTitle })}
      />
    </View>
  );
}

/** Only its own buttons and the back key close it. */
export const TitleChangeModal = {
  show: (params: Props) =>
    PopupHost.show(<TitleChangeContent {...params} />, {
      unique: true,
      maskClosable: false,
      animationIn: 'slideInUp',
      containerStyle: { justifyContent: 'flex-end' },
    }),
};

function getStyles(theme: Theme) {
  const text = texts(theme);
  // The title is taken out of the row's flow, with 80 free on either side, so it stays in the
  // middle however wide the two buttons are. The buttons are then all that space-between has to
  // place, one at each edge.
  return StyleSheet.create({
    card: {
      width: '100%',
      paddingBottom: 140,
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      overflow: 'hidden',
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 8,
      paddingVertical: 6,
    },
    title: { ...text.heading, position: 'absolute', left: 80, right: 80, textAlign: 'center' },
    action: { height: 40, paddingHorizontal: 12, justifyContent: 'center' },
    cancel: text.label,
    save: text.link,
  });
}
