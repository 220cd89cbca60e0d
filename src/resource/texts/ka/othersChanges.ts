export default {
  changedMeanwhile:
    'მონაცემები ახლახან სხვამ შეცვალა. ახლა ნაჩვენებია უახლესი: შეამოწმეთ და სცადეთ თავიდან',
  partsChangedMeanwhile:
    'სხვამ ახლახან შეცვალა: %{parts}. ახლა ნაჩვენებია უახლესი: შეამოწმეთ და სცადეთ თავიდან',
  bothChanged: 'იგივე სხვამაც ახლახან შეცვალა. რომელი დარჩეს?',
  bothValues: '%{name}: %{theirs} (თქვენი: %{yours})',
  keepTheirs: 'დარჩეს სხვისი',
  saveYours: 'შეინახოს ჩემი',
  othersChangesKept: 'შენახულია. სხვისი ახალი ცვლილებებიც დარჩა: %{parts}',
};
