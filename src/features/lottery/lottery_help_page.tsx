/*
 * Shows the sample beginner's guide as a single text under a marked title.
 */
import { Scaffold } from '@/kit/widgets/scaffold';
import { SampleTitle, Text } from './parts';
import { sample } from './sample';

export const LotteryHelpPage = () => (
  <Scaffold title={<SampleTitle>新手指南</SampleTitle>} account>
    <Text>{sample.guide}</Text>
  </Scaffold>
);
