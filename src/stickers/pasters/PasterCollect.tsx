import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { AreaPicker } from '../../components/picker/AreaPicker';
import { useAreaNames } from '../../components/picker/useAreaNames';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { RecordForm } from '../../customer/care/RecordForm';
import { StickerSvc } from '../StickerSvc';

interface Receiver {
  name: string;
  mobile: string;
  area: string[];
  street: string;
}

interface Props {
  /** The shop can still have new ones. */
  canPickUp: boolean;
  /** Where their codes can be printed, if nobody sends any. */
  printPage?: string;
  onClose: () => void;
}

/** Says where the shop's free stickers are to go, or where they are found. */
export const PasterCollect = observer(function PasterCollect(props: Props) {
  const { canPickUp, printPage, onClose } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [form] = useState(() => new RecordForm<Receiver>());
  const [saveKey] = useState(() => new SaveKey('free stickers'));
  const { name = '', mobile = '', area = [], street = '' } = form.record;
  const areaNames = useAreaNames(area);

  async function send() {
    endEditing();
    if (printPage) return collect({}, t('operateSuccess'));
    const receiver = form.record;
    const missing =
      (!receiver.name?.trim() && t('inputContactName')) ||
      (!receiver.mobile?.trim() && t('inputContactPhone')) ||
      (!receiver.area?.length && t('pleaseSelProvOrCity')) ||
      (!receiver.street?.trim() && t('inputDetailAddress'));
    if (missing) return Toast.show(missing);
    const address = [...(receiver.area ?? []), receiver.street].join('');
    await collect({ name: receiver.name, mobile: receiver.mobile, address }, t('stickerCollected'));
  }

  async function collect(order: object, done: string) {
    try {
      await withLoading(() => saveKey.saveForm(order, StickerSvc.collect));
      Toast.success(done);
      onClose();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={[styles.sheet, { paddingBottom: bottom + 16 }]}>
      <Text style={styles.title}>{t(canPickUp ? 'stickerCollectTitle' : 'stickerCollect')}</Text>
      {printPage ? (
        <Text style={styles.note}>{t('stickerPrintThem', { address: printPage })}</Text>
      ) : (
        <>
          <FormEditorCell
            title={t('receiverName')}
            required
            maxLength={50}
            value={name}
            placeholder={t('inputContactName')}
            onValueChange={(text) => form.change({ name: text })}
          />
          <SeparatorLine />
          <FormEditorCell
            title={t('phone')}
            required
            type="phone"
            maxLength={30}
            value={mobile}
            placeholder={t('inputContactPhone')}
            onValueChange={(text) => form.change({ mobile: text })}
          />
          <SeparatorLine />
          <FormEditorCell
            title={t('receiverArea')}
            required
            value={areaNames.join(' ')}
            placeholder={t('pleaseSelProvOrCity')}
            onPress={() => {
              endEditing();
              AreaPicker.show({
                selectedValue: [...area],
                onConfirm: (names) => form.change({ area: names }),
              }).catch(showError);
            }}
          />
          <SeparatorLine />
          <FormEditorCell
            title={t('detailAddress')}
            required
            maxLength={100}
            value={street}
            placeholder={t('inputDetailAddress')}
            onValueChange={(text) => form.change({ street: text })}
          />
        </>
      )}
      <FormFooter
        text={t(canPickUp ? 'stickerCollect' : 'close')}
        onClick={canPickUp ? send : onClose}
      />
      <CustomKeyboardToolbar />
    </View>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      width: '100%',
      maxWidth: 640,
      alignSelf: 'center',
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      overflow: 'hidden',
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.heading, paddingVertical: 16, textAlign: 'center' },
    note: { ...text.body, marginHorizontal: 16 },
  });
}
