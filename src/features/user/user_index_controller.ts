import type { Routes } from '@/core/router/routes';
import { UserAPI } from '@/core/services/api/api_user';
import { BasePageController } from '@/core/state/base_page_controller';
import { rowsOf } from '@/core/utils/rows_of';
import { User } from '@/domain/models/user';
import type { VideoModelExtInfo } from '@/domain/models/video';
import { TabPosition } from '@/kit/tabs/tab_position';
import { ToastService } from '@/kit/toast/toast_service';
import { UserWorks } from './user_works';

interface UserIndexState {
  /** Undefined until the service has told of them. */
  user: User | undefined;
  /** Why there is nobody to show. */
  failure: string | undefined;
  /** Undefined until the list of dramas has been looked at. */
  dramas: number | undefined;
}

/** What a video says of its author. */
const authorOf = ({ user_id, user_name, is_follow, user_ext_info }: VideoModelExtInfo): User =>
  User.of({ id: user_id, username: user_name, ext_info: { ...user_ext_info, is_follow } });

export class UserIndexController extends BasePageController<UserIndexState> {
  readonly pageName = 'UserIndexPage';
  readonly at = new TabPosition();
  readonly id: number;
  readonly works: UserWorks;

  /** A link to the page names nobody. */
  constructor(args: Routes['/user'] = { user_id: 0 }) {
    const user =
      'videoModel_ExtInfo' in args ? authorOf(args.videoModel_ExtInfo) : 'user' in args ? args.user : undefined;
    super({ user, failure: undefined, dramas: undefined });
    this.id = user?.id ?? ('user_id' in args ? args.user_id : 0);
    this.works = new UserWorks(this.id, (dramas) => this.set({ dramas }));
  }

  protected override async onInit(): Promise<void> {
    if (!this.state.user) await this.load();
  }

  /** Asks for the person anew; whoever is shown stays until then. */
  readonly load = async (): Promise<void> => {
    this.set({ failure: undefined });
    const { code, data, error } = await UserAPI.getExtInfo(this.id);
    const [user] = code === 1 ? rowsOf([data?.user], User.fromJson, '用户信息') : [];
    if (user && user.id > 0) this.set({ user });
    else if (this.state.user) ToastService.error(error || '用户信息加载失败');
    else this.set({ failure: error || '用户信息加载失败' });
  };

  override dispose(): void {
    this.works.dispose();
    super.dispose();
  }
}
