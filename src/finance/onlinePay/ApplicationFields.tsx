/*
 * Lays out the fields of a payment application as rows that open a text prompt, an area picker, a
 * date field or the bank screen. Values are read from the application that is passed in, while
 * changes go through onlinePayApplyStore, so where editing is possible it should be the
 * application which that store changes. Whether navigation is given decides between editing and
 * reading for the whole form.
 */
import { observer } from 'mobx-react-lite';
import type { KeyboardTypeOptions } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { useAreaNames } from '../../components/picker/useAreaNames';
import { useAreaPicker } from '../../components/picker/useAreaPicker';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { Validators } from '../../core/texts/Validators';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ChosenBank } from './BankSettingScreen';
import type { PayApplication } from './PayApplication';
import { ValidityFields } from './ValidityFields';

/**
 * These names are also the fields of the application and the keys given to store.change, so they
 * must match on both sides.
 */
type TextField =
  | 'businessLicenseName'
  | 'businessLicenseCode'
  | 'owner'
  | 'IDCard'
  | 'phone'
  | 'addr'
  | 'bankCard';

interface Entry {
  title: TextKey;
  keyboardType?: KeyboardTypeOptions;
  /**
   * Works together with refusal: a check without a text to show for it is not carried out.
   */
  accepts?: (text: string) => boolean;
  refusal?: TextKey;
}

const entries: Record<TextField, Entry> = {
  businessLicenseName: { title: 'busLicName' },
  businessLicenseCode: {
    title: 'busLicCode',
    accepts: Validators.isNumberOrChar,
    refusal: 'inputLegalBusLicCode',
  },
  owner: { title: 'ownerName' },
  IDCard: {
    title: 'IDCardNo',
    keyboardType: 'numbers-and-punctuation',
    accepts: Validators.isIDCard,
    refusal: 'inputLegalIDNumber',
  },
  phone: {
    title: 'phone',
    keyboardType: 'numeric',
    accepts: Validators.isPhoneValid,
    refusal: 'inputLocalMobile',
  },
  addr: { title: 'detailAddress' },
  bankCard: {
    title: 'bankAccountNo',
    keyboardType: 'numeric',
    accepts: Validators.isPureNumber,
    refusal: 'inputAllowBankAccountNo',
  },
};

interface Props {
  application: PayApplication;
  /** Left out where the application can only be read. */
  navigation?: ScreenProps['navigation'];
}

/** Who applies, where the shop is and where its money goes. */
export const ApplicationFields = observer(function ApplicationFields(props: Props) {
  const { application, navigation } = props;
  const store = stores.onlinePayApplyStore;
  const chooseArea = useAreaPicker();
  const areaNames = useAreaNames(application.areaStrings);
  // The three licence rows appear for the value 1 and are left out for any other.
  const hasLicense = application.hasBusinessLicense === 1;

  function ask(name: TextField) {
    const { title, keyboardType, accepts, refusal } = entries[name];
    PromptInputDialog.show({
      title: t(title),
      defaultText: application[name],
      keyboardType,
      isCode: true,
      noDismissWhenCheckFail: true,
      // Returning false keeps the prompt open with the text, so the user can correct it. Without a
      // check, as for the owner's name, whatever was typed is stored, trimmed.
      onConfirm(text) {
        const typed = text.trim();
        if (accepts && refusal && !accepts(typed)) {
          Toast.show(t(refusal));
          return false;
        }
        store.change({ [name]: typed });
      },
    });
  }

  // Gives a row either onPress or readOnly, never both, so a form that is just read cannot open a
  // prompt or picker.
  const row = (
    title: TextKey,
    value: string,
    onPress: () => void,
    placeholder: TextKey = 'pleaseSelect',
  ) => (
    <FormEditorCell
      title={t(title)}
      value={value}
      placeholder={t(placeholder)}
      showSeparator
      {...(navigation ? { onPress } : { readOnly: true })}
    />
  );
  const text = (name: TextField) =>
    row(entries[name].title, application[name], () => ask(name), 'pleaseInput');
  // Without navigation, onChange is undefined, which leaves the date field no way to write.
  const validUntil = (title: TextKey, name: 'IDCardValidDate' | 'businessLicenseValidDate') => (
    <ValidityFields
      title={t(title)}
      value={application[name]}
      format="YYYY-MM-DD"
      onChange={navigation && ((value) => store.change({ [name]: value }))}
    />
  );

  const chooseBank = () =>
    navigation?.navigate('BankSettingScreen', {
      // The name, code, branch and bank flag are stored in one change, so they always describe the
      // same bank. The row itself shows the branch.
      completeHandler: ({ name, code, websiteName, isCitic }: ChosenBank) =>
        store.change({
          bank: name,
          bankCode: code,
          bankWebsite: websiteName,
          isZhongXingBank: isCitic,
        }),
    });

  return (
    <>
      {hasLicense ? (
        <>
          {text('businessLicenseName')}
          {text('businessLicenseCode')}
          {validUntil('busLicValid', 'businessLicenseValidDate')}
        </>
      ) : null}
      {text('owner')}
      {text('IDCard')}
      {validUntil('IDCardValid', 'IDCardValidDate')}
      {text('phone')}
      {row('area', areaNames.reduce(spaced, '').trim(), () =>
        chooseArea({
          hideWithoutCity: true,
          selectedValue: application.areaStrings.slice(),
          // The picker was given a copy of the list, so the application gets its new area here, on
          // confirming, and not while the user is still turning the wheels.
          onConfirm: (areaStrings) => store.change({ areaStrings }),
        }),
      )}
      {text('addr')}
      {text('bankCard')}
      {row('bankBranch', application.bankWebsite, chooseBank)}
    </>
  );
});
