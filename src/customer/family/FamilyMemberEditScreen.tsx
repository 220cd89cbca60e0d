import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { DatePicker } from '../../components/picker/DatePicker';
import { pickImages } from '../../components/picture/pickImages';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareEditorPage } from '../care/CareEditorPage';
import { CustomerExtraPropValueItem } from '../edit/CustomerExtraPropValueItem';
import { PersonPicture } from '../PersonPicture';
import type { FamilyListStore } from './FamilyMember';
import { FamilyMemberStore } from './FamilyMemberStore';

interface Params {
  list: FamilyListStore;
  /** Unset for a new member. */
  id?: number;
}

const PORTRAIT = { width: 480, height: 480 };

/** Adds somebody to a customer's family, or changes him. */
export const FamilyMemberEditScreen = observer(function FamilyMemberEditScreen(
  props: ScreenProps<Params>,
) {
  const { list, id } = props.route.params;
  const [store] = useState(() => new FamilyMemberStore(list, id));
  const { form } = store;
  const { name, relation, gender } = form.record;
  const load = useCallback(() => store.load(), [store]);

  async function choosePortrait() {
    const [photo] = await pickImages({ cropping: PORTRAIT });
    if (!photo) return;
    try {
      await withLoading(() => store.onImageChange(photo));
    } catch (error) {
      showError(error);
    }
  }

  const chooseGender = () =>
    ActionSheet.showActionSheetWithOptions(
      { title: t('pleaseSelSex'), options: store.genderOptions },
      (index) => store.chooseGender(index),
    );

  return (
    <CareEditorPage
      {...props}
      title={t(id ? 'editFamilyMember' : 'addFamilyMember')}
      isReady={store.isReady}
      hasChanges={() => form.hasChanges}
      load={load}
      fault={() => store.fault}
      save={() => store.submit()}
    >
      <FormEditorCell
        title={t('personName')}
        required
        maxLength={50}
        value={name}
        placeholder={t('pleaseInputName')}
        onValueChange={(text) => form.change({ name: text })}
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('portrait')}
        onPress={choosePortrait}
        accessoryView={
          <View pointerEvents="none">
            <PersonPicture name={name} uri={store.portrait} gender={gender} size={40} />
          </View>
        }
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('relationToCustomer')}
        maxLength={longestName(10)}
        value={relation}
        placeholder={t('pleaseInputRelation')}
        onValueChange={(text) => form.change({ relation: text })}
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('gender')}
        value={store.gender}
        placeholder={t('pleaseSelSex')}
        onPress={chooseGender}
      />
      <SeparatorLine />
      <DatePicker
        containLunar
        startsLunar={Number(form.record.birthLunarFlag) === 1}
        value={store.birthDate}
        maxDate={shopNow()}
        onOk={(date, lunar) => store.updateBirthday(date, lunar)}
      >
        <FormEditorCell
          title={t('birthday')}
          value={store.birthday}
          placeholder={t('pleaseSelect')}
        />
      </DatePicker>
      <SeparatorLine height={10} transparent />
      {store.allPropsData.map((item) => (
        <CustomerExtraPropValueItem
          key={item.key}
          item={item}
          maxLength={longestName(6)}
          value={store.propertyValue(item)}
          onChange={(value) => store.updateProperty(item, value)}
        />
      ))}
    </CareEditorPage>
  );
});
