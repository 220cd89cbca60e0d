import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { type TextKey, t } from '../../core/texts/i18n';
import type { EPaymentStore } from './EPaymentStore';
import { ImageUploadBox } from './ImageUploadBox';

type ImageType = Parameters<EPaymentStore['uploadImage']>[1];

interface Props {
  store: EPaymentStore;
  photos: { type: ImageType; title: TextKey }[];
}

export const StepPhotos = observer(function StepPhotos({ store, photos }: Props) {
  return (
    <View style={styles.photos}>
      {photos.map(({ type, title }) => (
        <ImageUploadBox
          key={type}
          title={t(title)}
          docId={store.subMchData[type]}
          onUpload={(uri) => store.uploadImage(uri, type)}
        />
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  photos: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: 16,
    paddingHorizontal: 20,
    paddingBottom: 20,
  },
});
