/*
 * Declares the full-window editors for pages, scenes and posters, each a single hidden page under
 * its own address.
 */
import { everybody, menusWith, page } from './rows'

const designer = menusWith({ frame: 'WindowLayout', mod: 'takeout', sources: everybody })

/**
 * The poster editor has an address of its own but shares `app` and `keys` with the page editor, so
 * both depend on `takeout_diy`.
 */
export const designerRoutes = [
  designer('/takeout/diy', { name: 'TakeoutDiy', app: 'diy', keys: ['takeout_diy'] }, [
    page('index', 'DiyDesigner', 'DIY编辑', { name: 'TakeoutDiyIndex', noCache: true, hidden: true }),
  ]),
  designer('/takeout/scene', { name: 'TakeoutScene', app: 'scene', keys: ['takeout_scene'] }, [
    page('index', 'SceneDesigner', '场景编辑', { name: 'TakeoutSceneIndex', noCache: true, hidden: true }),
  ]),
  designer('/takeout/poster', { name: 'TakeoutPoster', app: 'diy', keys: ['takeout_diy'] }, [
    page('index', 'PosterDiy', '超级海报', { name: 'TakeoutPosterIndex', noCache: true, hidden: true }),
  ]),
]
