import { type ApiAnswer, noAnswer } from '@/domain/api_answer';
import { phone } from '@/platform/phone';

/** The clocks of the phone and of the service may differ by this much. */
const tolerance = 60_000;

/** Where the answer is lost on its way, the person's newest works tell whether theirs has arrived. */
export async function publishOnce<Work extends { add_time: number }>(
  publish: () => Promise<ApiAnswer>,
  newestWorks: () => Promise<readonly Work[]>,
  isIt: (work: Work) => boolean,
): Promise<ApiAnswer> {
  const began = phone.now();
  const answer = await publish();
  if (answer.code !== noAnswer) return answer;
  const works = await newestWorks();
  return works.some((work) => work.add_time > began - tolerance && isIt(work)) ? { code: 1 } : answer;
}
