/*
 * Turns a compact text list into a lookup from a table's name to the ordered names of its key
 * columns. Read parses the constant Keys once, when the type is initialized, and idMaps holds the
 * result. To change a table's key, move its name to the line with the wanted columns or add such a
 * line; the parser needs no change. A line without a colon or a table named twice makes the
 * initializer throw, and then every use of idMaps fails with a TypeInitializationException.
 */
namespace kq.config;

/// <summary>Which columns form a table's key; tables that are not named here have "id".</summary>
public static class AllCfgs
{
    /// <summary>Each line has key columns in their order, a colon, and the tables that have this key.</summary>
    const string Keys = """
        level: AnswerBasicConfig HufuExpConfig JunShiLevelUpConfig MinEarningConfig MountUpgradeConfig OwnerUpgradeConfig
        idx: MoneyTreeConfig PreviewGroupConfig QimendunjiaRandomEventBaseConfig ShopGroupConfig ShowGroupConfig
        number: BuyTimesConfig HeroDanMuZiKuConfig RankingListAwardConfig VideoSetConfig
        Level: AutoLevelConfig DailyMaxConfig NuYiJiChuChanChuConfig
        xuhao: AllianceColorConfig BigMapSheetConfig MengZhuRenWuConfig
        CampId: DashiArchitectureConfig VanguardModelConfig
        chapter_id: ChapterDataConfig MiXinSetConfig
        codeId: AllianceInfoTypeConfig InformationConfig
        dataID: AllianceDashiConfig CampDashiConfig
        herocolor: AppointColorConfig FightPowerExchangeConfig
        ID: LakeConfig TimedBagConfig
        Id: ProvinceConfig SorvinelConfig
        id1: RankingSeverConfig TreasureExhibitionConfig
        line: EpuipGemBuyConfig WuJiangQiPaoConfig
        lv: AnsweRewardConfig PersonalArchitectureNumberConfig
        OfficeId: OfficeAnnouncementConfig OfficeSetConfig
        TemplateId: ArmySetConfig RandamFormationConfig
        the_difference: DungeonEvaluateConfig ShiJieBingLiJingshiConfig
        val: FemaleConfig MaleConfig
        words: nameConfig wordConfig
        alliance_level: AllianceLevelUpConfig
        alliance_player_level: BossArmyNumberConfig
        AreaId: RefreshMonsterConfig
        card_drop: BetrayDropWeightConfig
        dashiStep: NoticeCityConfig
        equipid: GeneralEquipConfig
        equipSlotId: EquipGemSlotConfig
        gemId: EpuipGemBasicsConfig
        guanzhiId: HeroShowConfig
        kind: FirstChargeBasicConfig
        model: GeneralModelConfig
        MongonelId: BetrayMongonelConfig
        monster_id: ThiefMonsterConfig
        MonsterId: MonsterDataTemplateConfig
        name: RankRobotConfig
        name_id: AllianceNameConfig
        nameid: ZhuGongShuXingXianShiConfig
        objid: ShuXingDanConfig
        order_number: AwardSetConfig
        OrderID: MengZhuJiangLiConfig
        position_id: AllianceJurisdictionConfig
        ranch: MountOverallSituationConfig
        rank: ThiefAwardConfig
        ranking: AttackCityAwardTimeConfig
        reset_time: LeitaiConfig
        resourceID: SpecialResourceOffsetConfig
        season: ZhongXinZhouSaiJiSetConfig
        sever_status: VanguardOpenConfig
        stage: StageAwardConfig
        StrongpointId: BetrayStrongPointConfig
        targetID: TargetSetConfig
        taskID: MengZhuXiaoMuBiaoConfig
        tp_id: DailyDungeonConfigConfig
        type: WuJiangQiPaoSuiJiConfig
        Type: PropellingMovementConfig
        typeId: RebornConfig
        xuehao: RobotAIConfig
        id level: ActiveLevelChangeAwardConfig AllianceArchitectureConfig BaseLevelAwardsConfig BingUpConfig CommonSealConfig
        id level: EquipQianghauConfig F2SkillConfig GodSealConfig HeroLevelupConfig JingLianShuXingConfig LevelAwardsConfig
        id level: MilitarySkillUpConfig MountSkillConfig MountSkillResonanceConfig MountUpgradeConsumptionConfig
        id level: NpcIslandLevelUpConfig PriTechnologyUpConfig QiangHuaMasterConfig QiangHuaShuXingConfig SkillvlupConfig
        id level: TaofaConfig TroopUpConfig WarlockUpConfig WjEquip2QiangHuaConfig WjEquip2XyzConfig
        id id2: EmergencyRoadConfig GoalAttainmentConfig LeagueActivityConfig LoadingShowConfig NewPlayerGuideConfig
        id id2: PersonalRankAwardConfig SevenDayTargetConfig ThemeMissionConfig
        actid id: LimitHeroActBaseConfig LimitHeroActRewardConfig LimitHeroActShowConfig
        id idx: BuffZuConfig DropBaseConfig LuckDropConfig
        actId id: FestivalDropConfig SevenDayScoreConfig
        ArtibuteID HeroLevel: MonsterArmyAttributeSelfAdaptive2Config MonsterArmyAttributeSelfAdaptiveConfig
        duanwei duanweimingci: ZhongXinZhouAllianceZwardConfig ZhongXinZhouSaiJiAwardConfig
        id castId: CountryCastConfig CountryCastFemaleConfig
        id day: EightLogOnAwardsConfig GiveOneHundredThousandConfig
        id littleid: SoftZhiYinConfig XinShouXiaoConfig
        id lvl: LearnableSkillConfig SoldierlvlConfig
        id mapid: CityConfigConfig mapColliderConfigConfig
        id number: MystriousShopConfig SilkBagShopConfig
        id rank: KingRankingConfig WonderlandSuperPetConfig
        id target: FundConfig LevelFundConfig
        id xuhao: DanMuNeiRongConfig DanMuYanSeConfig
        act_id id: GuessGameConfig
        act_id idx: HufuTaskConfig
        actid rewardtype: HufuSeasonRewardConfig
        attributeId num: EquipJinglianAttributeConfig
        ChapterID BoxID: ChapterBoxConfig
        date id: RegularCheckConfig
        depot_id id: GuessGameAwardConfig
        equipType equipSlotId: EpuipGemPositionConfig
        equipType gemSuitLv: EpuipGemSuitConfig
        hero_id level: TrainingAwardConfig
        idx fubenType: JiangZhanShengLiJiaChengConfig
        id advanceLevel: ShenbingCharacterConfig
        id alliance_lv: AllianceArchitectureNumberConfig
        id award_type: AwardShowConfig
        id awardLevel: JiuGuanPointsConfig
        id breaklevel: HeroBreakConfig
        id buyNum: FundAllAwardConfig
        id city_type: ThiefSetConfig
        id dangWeiId: MeiriChongzhiConfig
        id days: SevenDayIntegrationConfig
        id earthlevel: CountryWarLandRestypeConfig
        id equipmentNum: WjEquipMentSuitConfig
        id equippinzhiId: WjEquip2JlConfig
        id hero_id: HeroWeightConfig
        id integral: ThemeIntegralAwardConfig
        id interval: OnlineTimeAwardsConfig
        id jinglianNum: WjEquip2JlXhConfig
        id location: HerofightConfig
        id lv: HeroAwakeConfig
        id mingci: ZhongXinZhouPersonalZwardConfig
        id mount: MountCharacterConfig
        id objId: SyntheticBaseTableConfig
        id order_number: QuestionSetConfig
        id orderId: SubTitleConfig
        ID orderID: SingleChargeConfig
        id ordernumOrder: ConversionConfig
        id player_level: TrainingLevelAdaptConfig
        id playerLevel: RenWuJiangLiZiShiYingConfig
        id playernumber: GongChengPaiMaiConfig
        id posid: rpgmapnpcConfig
        id prop_id: FlowerDeployConfig
        id qhLevel: WjEquipIconUpConfig
        id quality: HeroGrowupConfig
        id qualityup1: HeroQualityUpConfig
        id rank1: ThemeRankAwardConfig
        id rankstart: SeasonRankRewardConfig
        id sectionlevel: WonderlandShowIdxConfig
        id skillLevel: WjCheatsConfig
        id skind: SoldiercounterConfig
        id star: SkillLvMaxConfig
        id tableid: CustomExpressionConfig
        id talentLevel: shenbingTalentConfig
        id type_id: KingConfigurationConfig
        id typeId: SyntheticIndexTableConfig
        jinglianconsumeId num: EquipJinglianUseConfig
        jinglianId equippinzhiId: EquipJingLianConfig
        juexingid juexingLevel: GeneralEquipJuexingConfig
        JunShiId JunsLevel: JunShiLevelValueConfig
        leiJiId leiJiTime: LeijiJiangliConfig
        level round: QimendunjiaLevelConfigConfig
        mapid xuhao: LittleMapShowConfig
        MFId num: EpuiMFConfig
        mission_id id2: KingmissionConfig
        NpcArmyNumId WorldLevel: NPCArmyNumberConfig
        number_type ranking: VanguardAwardConfig
        number time: ThiefDropStepConfig
        officeID severType: LocalOffciceSetConfig
        qianghuaexpid level: GeneralEquipExpQianghauConfig
        qianghuaid level: GeneralEquipQianghuaConfig
        science_id science_level: AllianceScienceConfig
        sever_status hefu_time: BetrayOpenConfig
        skillObjLevel num: GeneralSkillConfig
        Stepid SeverType: DashiBasicSetConfig
        TemplateId WipeGroupId: MonsterGroupConfig
        tp groupid: ItemReflectConfig
        tp lv: SkillUpgradeConfig
        TypeID Level: BigMapBuildSetConfig
        TypeID resourceID: ResourceOffsetConfig
        wldAttributeId wldLevel: WldBuDuiShuXingConfig
        WorldLevel PlayerLevel: LowLevelExpBuffConfig
        year month: SignIndexConfig
        zoneType xulie: TitleTypeConfig
        id idx fatelevel: HeroFateConfig TalisManFateConfig
        BossID alliancenumber personalnumber: MengGongGettingConfig
        building_id x y: NPlayerBuildCoordinateConfig
        id idx level: SkillValueConfig
        id mapid effectType: mapEffectConfigConfig
        id number time: AllianceBossDropStepConfig
        id rank_type rank1: FlowerAwardConfig
        id remake_level level: BuildingUpConfig
        id type_id rank: KingStageRankingConfig
        id x y: NewPlayerBuildCoordinateConfig
        NpcRandomId strengthId relationId: NpcRandomConfig
        SpecialDropId HeFuTimes DropLevel: DiaoLuoPiPeiConfig
        StepID TargetType TargetNumber: DashiWorldAwardConfig
        city_id ShouZhan card_drop num: AttackCityAwardSetConfig
        id over time num: AnswerRankRewardConfig
        WordGroupId SecondaryGroupId ShowTime SerialNumber: WordGroupConfig
        id alliancenumber1 alliancenumber2 number number2 time: AllianceHeroDropConfig
        """;

    /// <summary>
    /// Looks up by exact, case-sensitive table name, for example "FundConfig" gives ["id",
    /// "target"]. A table keyed by "id" alone has no entry, so a reader must handle the miss, since
    /// the indexer throws for an unknown name. The readonly modifier protects only the reference:
    /// the dictionary and its arrays can still be changed by any caller, so treat them as
    /// read-only. Concurrent reads are fine as long as nobody writes.
    /// </summary>
    public static readonly Dictionary<string, string[]> idMaps = Read();

    /// <summary>
    /// Builds the map in one pass over the text and relies on its strict layout: columns separated
    /// by single spaces, a colon, one space, then tables separated by single spaces. Nothing is
    /// trimmed, so a doubled or trailing space would produce an empty column or table name. The
    /// literal's indentation is no concern, because the compiler strips it up to the column of the
    /// closing quotes.
    /// </summary>
    static Dictionary<string, string[]> Read()
    {
        // The default comparer matters here: names that differ only in case are different keys,
        // and a lookup must spell a table as the text does.
        var map = new Dictionary<string, string[]>();
        // The literal has no line break after its last line, so the split yields no empty entry at
        // the end; a blank line in the middle would yield one and fail below for want of a colon.
        // The split removes only the line feed, so the source must keep plain line feeds: a
        // carriage return would stick to the last table name of a line and its lookup would miss.
        foreach (string line in Keys.Split('\n'))
        {
            // The first colon divides the line, so a column name cannot contain one. For "id
            // level: TaofaConfig" it is at index 8. Without a colon the index is -1, and the slice
            // on the next line throws.
            int colon = line.IndexOf(':');
            // Keeps the columns in the order written, which is the order of the key's parts:
            // "level round" and "round level" would be different keys. Case is kept too, since
            // "id", "Id" and "ID" all occur as column names. The number of columns is free; the
            // longest key here has six.
            string[] columns = line[..colon].Split(' ');
            // Skips the colon and the space after it: with the colon at 8, the names start at 10.
            // All tables of a line share one array, so changing it for one table would change it
            // for the others. Lines may repeat the same columns, as "id level" does to keep lines
            // short, because each table is entered by itself. Add, unlike the indexer, throws on a
            // table that is already present, so two conflicting keys cannot silently replace one
            // another.
            foreach (string table in line[(colon + 2)..].Split(' '))
                map.Add(table, columns);
        }
        return map;
    }
}
