/*
 * Lets the user fill in a ticket and save it, working on an ETicketEditStore that the surrounding
 * page or sheet made. A chosen photo is uploaded first, then read for its totals, which go into
 * the store only after the user has agreed. Saving checks supplier and photo, sends the store's
 * content and leaves the form. When the form unmounts it closes the store, which ends any reading
 * of a photo.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { pickImages } from '../../components/picture/pickImages';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ETicketEditStore } from './ETicketEditStore';
import { leaveTicketForm } from './leaveTicketForm';
import type { TicketTotals } from './TicketApiSvc';
import { chooseSupplier, supplierText } from './TicketSupplier';
import { TicketTotalRows } from './TicketTotalRows';

interface Props extends ScreenProps {
  store: ETicketEditStore;
  /**
   * Given by the caller, as a page has more room than a sheet; used for the photo and for the
   * empty box alike.
   */
  photoHeight: number;
}

/**
 * Resolves to whether the user wants the totals filled in. A total that is missing or zero gets no
 * line: 12 pieces without an amount makes a message of one line. parseTicket returns nothing
 * unless at least one total counts, so the message has a line.
 */
function confirmTotals({ totalNum, totalMoney }: TicketTotals) {
  const lines = [
    Number(totalNum) ? `${t('purchaseNumber')}  ${totalNum}` : '',
    Number(totalMoney) ? `${t('purchaseAmount')}  ${moneyText(Number(totalMoney))}` : '',
  ];
  return asyncConfirmAlert({
    title: t('ticketTotalsRead'),
    message: lines.filter(Boolean).join('\n'),
    showCancelBtn: true,
    confirmBtnTxt: t('fillIn'),
  });
}

/** A supplier's paper ticket: its photo, who wrote it, and what it comes to. */
export const ETicketForm = observer(function ETicketForm(props: Props) {
  const { store, navigation, photoHeight } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Disables the save button while a save runs, so that a second press cannot start another.
  const [isSaving, setSaving] = useState(false);
  const { docId, supp } = store;

  // After close, parseTicket returns undefined. If the user leaves while the upload still runs,
  // choosePhoto therefore ends quietly and no question pops up over another page.
  useEffect(() => () => store.close(), [store]);

  // Serves both the first photo and its replacement. Upload and reading must stay in this order,
  // as parseTicket asks about the docId that onImageChange has just stored. Reading runs outside
  // withLoading, so the user can go on filling in the form meanwhile.
  async function choosePhoto() {
    const [path] = await pickImages();
    // Nothing was picked: the former photo and totals stay.
    if (!path) return;
    try {
      await withLoading(() => store.onImageChange(path));
      const totals = await store.parseTicket();
      // No totals or a refusal ends here; the photo is kept, and the user types the numbers in.
      if (!totals || !(await confirmTotals(totals))) return;
      // A number that is being typed would go over the one on the ticket.
      endEditing();
      // Replaces only the totals that were read: with 12 pieces and no amount, an amount typed
      // before stays.
      store.takeOver(totals);
    } catch (error) {
      Toast.show((error as Error).message);
    }
  }

  // Ends editing first, as a number may still be in its field. The checks come before setSaving,
  // so a refusal leaves the button enabled; if both supplier and photo are missing, only the
  // supplier is asked for.
  async function save() {
    endEditing();
    if (!store.supp?.id) return Toast.show(t('providerCantBeNull'));
    if (!store.docId) return Toast.show(t('picCantBeNull'));
    setSaving(true);
    try {
      await withLoading(() => store.fetchSaveReceipt());
      Toast.show(t('saveSuccess'));
      // fetchSaveReceipt has marked the store as saved by now, so hasChanges is false and leaving
      // raises no question about unsaved input.
      leaveTicketForm({ navigation });
    } catch (error) {
      // The form stays open with everything filled in, ready for another try.
      showError(error);
    } finally {
      setSaving(false);
    }
  }

  return (
    <>
      <FormScroll>
        <View style={styles.photoBox}>
          {docId ? (
            <View>
              <KZImageView
                source={getUrlFromAllByHeight.docURLWithWH(docId, 720, 720)}
                urls={getUrlFromAllByHeight.originDocURLs(docId)}
                resizeMode="contain"
                style={[styles.photo, { height: photoHeight }]}
              />
              <Touchable
                style={styles.again}
                hitSlop={8}
                accessibilityRole="button"
                onPress={choosePhoto}
              >
                <Text style={styles.againText}>{t('reUpload')}</Text>
              </Touchable>
            </View>
          ) : (
            <AddPhoto height={photoHeight} onPress={choosePhoto} />
          )}
        </View>
        <View style={styles.group}>
          <FormEditorCell
            title={t('provider')}
            value={supp ? supplierText(supp.name) : ''}
            placeholder={t('pleaseSelectProvider')}
            required
            onPress={() => chooseSupplier(navigation, (chosen) => store.setSupplier(chosen))}
            showSeparator
          />
          <TicketTotalRows store={store} />
          <FormSwitchCell
            title={t('storage_complete')}
            value={store.isStored}
            onValueChange={(isStored: boolean) => store.setStored(isStored)}
          />
        </View>
        <RemarkView
          style={styles.group}
          value={store.rem}
          placeholder={t('inputRemarkText')}
          onChangeText={(text) => store.setRemark(text)}
        />
      </FormScroll>
      <FormFooter text={t('save')} disabled={isSaving} onClick={save} />
      <CustomKeyboardToolbar />
    </>
  );
});

/**
 * Stands where the photo will be, with the same width, height and corners, so the fields below do
 * not jump when the picture arrives.
 */
function AddPhoto({ height, onPress }: { height: number; onPress: () => void }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={[styles.photo, styles.empty, { height }]}
      accessibilityRole="button"
      onPress={onPress}
    >
      <IconFont name="shouye-xinzeng" size={32} color={colors.qk_tertiaryInfoColor} />
      <Text style={styles.hint}>{t('clickToUploadPhoto')}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    photoBox: { padding: 16, backgroundColor: colors.qk_secondaryBackgroundColor },
    photo: { width: '100%', borderRadius: 8 },
    empty: {
      alignItems: 'center',
      justifyContent: 'center',
      gap: 12,
      borderWidth: 1,
      borderStyle: 'dashed',
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    hint: text.note,
    again: {
      position: 'absolute',
      right: 10,
      bottom: 10,
      paddingHorizontal: 12,
      paddingVertical: 5,
      borderRadius: 14,
      backgroundColor: '#000000A0',
    },
    againText: { ...text.note, color: '#FFF' },
    group: { marginTop: 10 },
  });
}
