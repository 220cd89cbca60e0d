import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { RemarkView } from '../../components/form/RemarkView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { GoodsPicturesRow } from '../../goods/editor/images/GoodsPicturesRow';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareEditorPage } from '../care/CareEditorPage';
import { FollowUpEditStore } from './FollowUpEditStore';
import { FOLLOW_UP_WAYS, type FollowUp, type FollowUpListStore } from './FollowUpListStore';

interface Params {
  list: FollowUpListStore;
  /** Unset for a new one. */
  followUp?: FollowUp;
}

/** Writes down a talk with a customer. */
export const FollowUpEditScreen = observer(function FollowUpEditScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { list, followUp } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new FollowUpEditStore(list, followUp));
  const { form, images } = store;
  useEffect(() => images.disposeGoodsImageUploads, [images]);

  const chooseWay = () =>
    ActionSheet.showActionSheetWithOptions(
      { title: t('followUpWay'), options: FOLLOW_UP_WAYS.map((way) => t(way)) },
      (index) => store.chooseWay(index),
    );
  const chooseStaff = () =>
    navigation.navigate('StaffSelectionScreen', {
      title: t('followUpStaff'),
      selectHandler: ({ id, name }: StaffItem) => store.chooseStaff(Number(id), name),
    });

  return (
    <CareEditorPage
      {...props}
      title={t(followUp ? 'editFollowUp' : 'addFollowUp')}
      hasChanges={() => store.hasChanges}
      fault={() => store.fault}
      isComplete={images.ensureGoodsImageUploadReady}
      save={() => store.submit()}
    >
      <FormEditorCell
        title={t('followUpWay')}
        required
        value={store.way}
        placeholder={t('pleaseSelect')}
        onPress={chooseWay}
      />
      <SeparatorLine />
      <FormEditorCell
        title={t('followUpStaff')}
        required
        value={store.staffName}
        placeholder={t('pleaseSelect')}
        onPress={chooseStaff}
      />
      <View style={styles.heading}>
        <Text style={styles.title}>{t('followUpContent')}</Text>
      </View>
      <RemarkView
        value={form.record.content}
        placeholder={t('pleaseInput')}
        onChangeText={(content) => form.change({ content })}
      />
      <View style={styles.heading}>
        <Text style={styles.title}>{t('attachments')}</Text>
      </View>
      <GoodsPicturesRow pictures={images} editable />
    </CareEditorPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    heading: {
      marginTop: 10,
      paddingHorizontal: 16,
      paddingTop: 14,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    title: texts(theme).value,
  });
}
