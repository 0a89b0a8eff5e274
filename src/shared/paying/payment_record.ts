import { BlocObj } from '@/core/state/bloc_obj';
import { LocalKeyValueStorage } from '@/core/storage/local_storage';
import { anyText, decodeObject, looseInt } from '@/domain/parse';
import { phone } from '@/platform/phone';

interface Unsettled {
  /** What the service's number reaches once the money has moved. */
  least: number;
  sum?: number;
  way?: string;
}

const storage = new LocalKeyValueStorage();
const lifetime = 12 * 3_600_000;

/** A payment on its way, on the disk until its end is known: the client may end in the middle. */
export class PaymentRecord {
  private readonly place: string;

  constructor(item: string) {
    this.place = `unsettled_payment_${BlocObj.user.userId}_${item}`;
  }

  async write(payment: Unsettled): Promise<void> {
    await storage.setString(this.place, JSON.stringify({ ...payment, time: phone.now() }));
  }

  async read(): Promise<Unsettled | undefined> {
    const kept = decodeObject((await storage.getString(this.place)) ?? '');
    const least = looseInt(kept?.least);
    if (!kept || least === null || phone.now() - (looseInt(kept.time) ?? 0) > lifetime) return undefined;
    return { least, sum: looseInt(kept.sum) ?? undefined, way: anyText(kept.way) || undefined };
  }

  async forget(): Promise<void> {
    await storage.remove(this.place);
  }
}
